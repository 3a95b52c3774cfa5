/** Items that select fields ask for by name, so that a form's definition need not carry them. */
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';
import type { SelectConfig } from '@/forms/inputs/kit/inputConfigs';

type Defaults = Pick<
  SelectConfig,
  | 'itemMapping'
  | 'valueMapping'
  | 'inputMapping'
  | 'searchKeys'
  | 'searchFunction'
  | 'emptyDataMessage'
  | 'noMatchMessage'
>;

interface SelectDataSource {
  /** For whatever a field doesn't say itself. */
  readonly defaults: Defaults;
  readonly getData: () => readonly PlainObject[];
}

const log = logger('SelectInput');
const sources = new Map<string, SelectDataSource>();

/** Takes the place of an earlier one of that name. */
export const registerSelectDataSource = (name: string, source: SelectDataSource): void =>
  void sources.set(name, source);
export const getSelectDataSource = (name: string): SelectDataSource | undefined => sources.get(name);
export const hasSelectDataSource = (name: string): boolean => sources.has(name);

/** The settings with what their source adds; null counts as not said. */
export function resolveSelectConfig(given?: SelectConfig | null): SelectConfig {
  const { dataSource, ...config } = given ?? {};
  if (!dataSource) return config;
  const source = sources.get(dataSource);
  if (!source) {
    log.warn(`Data source "${dataSource}" not found in registry`);
    return config;
  }
  const said = Object.fromEntries(Object.entries(config).filter(([, value]) => value !== null && value !== undefined));
  return { ...source.defaults, ...said, data: config.data ?? source.getData() };
}
