/** The table of synchronised models for those who look it over: with the class that stores each, and whether it is whole. */
import { getModelClass } from '@/data/database/models';
import type { BaseModel } from '@/data/records/base/baseModel';
import type { SyncModelConfig } from './modelConfig';
import { getEssentialModels, getModelsByPriority, MODEL_SYNC_CONFIGS } from './models';

interface ModelConfiguration extends Partial<SyncModelConfig> {
  readonly modelClass?: typeof BaseModel | null;
}
type ModelConfigurations = Readonly<Partial<Record<string, ModelConfiguration>>>;

/** Models that share the records of another. */
const ALIASES: Readonly<Record<string, string>> = { DiscoverMessage: 'Message' };

const CONFIGURATIONS: ModelConfigurations = Object.fromEntries(
  Object.entries<SyncModelConfig>(MODEL_SYNC_CONFIGS).map(([key, config]) => [
    key,
    { ...config, modelClass: getModelClass(config.modelName) },
  ]),
);

export function validateModelConfigurations(configurations = CONFIGURATIONS): { valid: boolean; errors: string[] } {
  const errors = Object.entries(configurations).flatMap(([key, { modelName, modelClass } = {}]) => {
    const expected = ALIASES[key] ?? key;
    return [
      ...(modelName ? [] : [`${key}: missing modelName`]),
      ...(modelClass ? [] : [`${key}: missing modelClass`]),
      ...(modelName && modelName !== expected
        ? [`${key}: modelName mismatch (expected ${expected}, got ${modelName})`]
        : []),
    ];
  });
  return { valid: errors.length === 0, errors };
}

export class ModelSyncConfigurationService {
  readonly getConfig = (key: string): ModelConfiguration | undefined => CONFIGURATIONS[key];
  readonly getModelConfig = this.getConfig;
  readonly getAllConfigs = (): ModelConfigurations => CONFIGURATIONS;
  readonly getModelConfigs = this.getAllConfigs;
  readonly getModelsByPriority = getModelsByPriority;
  readonly getEssentialModels = getEssentialModels;
  readonly validateConfigurations = validateModelConfigurations;
}
