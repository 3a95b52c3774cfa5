import { formattingErrorTracker, missingTranslationTracker } from '@/core/i18n/trackers';
import { memoryMonitor, storageHealth } from '@/core/storage/health';
import { DatabaseManager } from '@/data/database/manager';
import { getSchemaDependencyGraph, runSchemaValidation } from '@/data/database/schemaDependencies';
import { getSchemaNames, hasSchema } from '@/data/database/schemas';
import { RepositoryPerformanceMetrics } from '@/data/repositoryBase/metrics';
import { BiometricService } from '@/data/secure/biometrics';
import { LocationCacheFactory } from '@/location/caches';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { ModelSyncConfigurationService } from '@/remote/sync/models/configurations';
import { getSyncEngine } from '@/remote/sync/models/models';
import { getUploadQueue } from '@/remote/transfer/uploads';

/** What keeps the app going without being one of its services: states, counts, reports and resets. */
export const readMachinery = (): Readonly<Record<string, unknown>> => ({
  biometrics: BiometricService,
  database: DatabaseManager,
  databaseSchemas: { getSchemaNames, hasSchema, getSchemaDependencyGraph, runSchemaValidation },
  deferredOperations: DeferredOperationsService,
  etaCache: LocationCacheFactory.getETACache(),
  formattingErrors: formattingErrorTracker,
  memory: memoryMonitor,
  missingTranslations: missingTranslationTracker,
  network: NetworkMonitor,
  repositoryMetrics: RepositoryPerformanceMetrics.getInstance(),
  storage: storageHealth,
  syncEngine: getSyncEngine(),
  syncModels: new ModelSyncConfigurationService(),
  uploads: getUploadQueue(),
});
