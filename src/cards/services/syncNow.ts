import { logger } from '@/core/log/logger';
import { getRemoteService } from '@/remote/service';
import { getModelsByPriority, getSyncEngine, type SyncModel } from '@/remote/sync/models/models';

const log = logger('CardService');

/** Synchronises the model, or all of them in turn. Never fails: what is missing comes with a later one. */
export async function syncNow(model?: SyncModel): Promise<void> {
  try {
    const engine = getSyncEngine();
    const models = model ? [model] : getModelsByPriority().map(({ modelType }) => modelType);
    for (const modelType of models) {
      const { bounceCode } = await engine.sync(modelType);
      // Another run was under way. It may have begun too early to bring what the caller waits for.
      if (bounceCode !== undefined) await engine.sync(modelType, { force: true });
    }
  } catch (cause) {
    log.error('syncNow failed', {}, cause);
  }
}

/** For a person who asks again: neither an answer that doesn't come nor a server that failed before holds it up. */
export async function syncAfresh(model: SyncModel): Promise<void> {
  getRemoteService().resetCircuitBreaker();
  getSyncEngine().askAfresh(model);
  await syncNow(model);
}
