/**
 * The models that are synchronised, and the process's one sync engine and orchestrator over them.
 *
 * An entry's key names the model on the wire, its cursor and its completion event, so callers
 * always sync by key: the Discover feed's records are messages, and have a cursor of their own.
 */
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Database } from '@/platform/database/types';
import { SyncEngine } from '../engine/engine';
import { createSyncStateManager } from '../engine/stateManager';
import { createSyncTransport, type SyncReply, type SyncTransport } from '../engine/transport';
import { SyncOrchestrator } from '../orchestrator';
import { handleCardAppletRefresh, handleCardMasterAppletRefresh } from './applets';
import { announceKeptCards } from './cards';
import { getDiscoverSyncOptions, handleDiscoverMessageAfterSync } from './messages';
import type { SyncModelConfig, SyncModelConfigs } from './modelConfig';
import { announcePlaces } from './places';
import {
  createAppEventStrategy,
  createCardStrategy,
  createPersonAggregationStrategy,
  createPlaceStrategy,
  createUserSettingsStrategy,
  createWidgetDataStrategy,
} from './strategies';

const DEFAULT_PRIORITY = 10;

function announceSettings({ objects }: SyncReply): void {
  const data = { kinds: objects.map(({ kind }) => kind), count: objects.length };
  emitSystemEvent(Events.SETTINGS_SYNC_COMPLETED, data, undefined, 'ModelSyncConfigurations');
}

export const MODEL_SYNC_CONFIGS = {
  Person: {
    modelName: 'Person',
    priority: 1,
    isEssential: true,
    usesDeltaTracking: true,
    ...createPersonAggregationStrategy(),
  },
  Settings: {
    modelName: 'Settings',
    priority: 1,
    isEssential: true,
    downloadOnly: true,
    afterSync: announceSettings,
  },
  UserSettings: {
    modelName: 'UserSettings',
    priority: 1,
    isEssential: true,
    ...createUserSettingsStrategy(),
  },
  Card: {
    modelName: 'Card',
    priority: 2,
    isEssential: true,
    usesDeltaTracking: true,
    ...createCardStrategy(),
    afterSync: (reply, uploaded) => {
      handleCardAppletRefresh(reply);
      announceKeptCards(reply, uploaded);
    },
  },
  CardMaster: {
    modelName: 'CardMaster',
    priority: 2,
    isEssential: true,
    downloadOnly: true,
    backgroundSync: true,
    afterSync: handleCardMasterAppletRefresh,
  },
  Offer: { modelName: 'Offer', priority: 5, downloadOnly: true, backgroundSync: true },
  Merchant: { modelName: 'Merchant', priority: 5, downloadOnly: true, backgroundSync: true },
  Place: {
    modelName: 'Place',
    priority: 6,
    backgroundSync: true,
    ...createPlaceStrategy(),
    afterSync: announcePlaces,
  },
  PlaceList: {
    modelName: 'PlaceList',
    priority: 6,
    downloadOnly: true,
    backgroundSync: true,
  },
  Action: { modelName: 'Action', priority: 2, downloadOnly: true, backgroundSync: true },
  Reward: { modelName: 'Reward', priority: 7, downloadOnly: true, backgroundSync: true },
  Message: { modelName: 'Message', priority: 9, downloadOnly: true, backgroundSync: true },
  WidgetData: {
    modelName: 'WidgetData',
    priority: 10,
    backgroundSync: true,
    ...createWidgetDataStrategy(),
  },
  AppEvent: {
    modelName: 'AppEvent',
    priority: 3,
    ...createAppEventStrategy(),
  },
  DiscoverMessage: {
    modelName: 'Message',
    priority: 8,
    downloadOnly: true,
    backgroundSync: true,
    getSyncOptions: getDiscoverSyncOptions,
    afterSync: handleDiscoverMessageAfterSync,
  },
} satisfies SyncModelConfigs;

export type SyncModel = keyof typeof MODEL_SYNC_CONFIGS;

interface SyncModelEntry extends SyncModelConfig {
  /** What the model is synchronised by. */
  modelType: SyncModel;
}

const ENTRIES = Object.entries<SyncModelConfig>(MODEL_SYNC_CONFIGS).map(
  ([modelType, config]): SyncModelEntry => ({ ...config, modelType: modelType as SyncModel }),
);
const priorityOf = ({ priority = DEFAULT_PRIORITY }: SyncModelConfig): number => priority;

/** Most urgent first. */
export const getModelsByPriority = (highest = Number.POSITIVE_INFINITY): SyncModelEntry[] =>
  ENTRIES.filter((entry) => priorityOf(entry) <= highest).sort((one, other) => priorityOf(one) - priorityOf(other));

export const getEssentialModels = (): SyncModelEntry[] => ENTRIES.filter(({ isEssential }) => isEssential);
export const getBackgroundSyncModels = (): SyncModelEntry[] => ENTRIES.filter(({ backgroundSync }) => backgroundSync);

export function createSyncEngine(
  configs: SyncModelConfigs = MODEL_SYNC_CONFIGS,
  transport: SyncTransport = createSyncTransport(),
  database?: Database,
): SyncEngine {
  const state = createSyncStateManager({
    enableBounceDetection: true,
    enableRebound: true,
    criticalOperations: ['AppEvent', 'Person', 'Card'],
  });
  return new SyncEngine(transport, state, configs, database);
}

export const createSyncOrchestrator = (engine: SyncEngine, timeBudgetMs?: number): SyncOrchestrator =>
  new SyncOrchestrator(engine, timeBudgetMs);

let engine: SyncEngine | null = null;
let orchestrator: SyncOrchestrator | null = null;

/** The one engine of the process, made by whoever asks first. Its database must be open by then. */
export function getSyncEngine(database?: Database, configs?: SyncModelConfigs): SyncEngine {
  engine ??= createSyncEngine(configs, undefined, database);
  return engine;
}

export function getSyncOrchestrator(): SyncOrchestrator {
  orchestrator ??= createSyncOrchestrator(getSyncEngine());
  return orchestrator;
}

/** Call both at sign-out: whatever is still under way then writes nothing any more. */
export function resetSyncEngine(): void {
  engine?.dispose();
  engine = null;
}

export function resetSyncOrchestrator(): void {
  orchestrator?.cleanup();
  orchestrator = null;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.SETTINGS_SYNC_COMPLETED]: { kinds: readonly unknown[]; count: number };
  }
}
