/**
 * Keeps two runs of one model apart.
 *
 * A request that meets a running one is refused and comes back when that run has ended, because
 * the run may have collected its changes before the request was made. A forced request (the
 * engine's own continuations and repetitions, and whoever must not miss a change) waits instead.
 */
interface SyncStateOptions {
  /** Without it runs of one model may overlap. */
  enableBounceDetection: boolean;
  /** Refused requests come back. */
  enableRebound: boolean;
  /** Models whose refused requests come back after a failed run, too. */
  criticalOperations: readonly string[];
}

interface StartedOperation {
  canProceed: boolean;
  operationId?: string;
}

export interface SyncStateManager {
  startOperation(modelType: string, options: { force?: boolean }): Promise<StartedOperation>;
  completeOperation(
    operationId: string,
    success: boolean,
    extra?: { partial: boolean },
  ): { reboundOperations: ReadonlyArray<{ modelType: string }> };
}

interface Operation {
  modelType: string;
  wasRequestedAgain: boolean;
  ended: Promise<void>;
  end: () => void;
}

export function createSyncStateManager(options: SyncStateOptions): SyncStateManager {
  const { enableBounceDetection, enableRebound, criticalOperations } = options;
  const operations = new Map<string, Operation>();
  let lastId = 0;

  const runningOf = (modelType: string): Operation | undefined =>
    enableBounceDetection ? [...operations.values()].find((operation) => operation.modelType === modelType) : undefined;

  return {
    async startOperation(modelType, { force }) {
      for (let running = runningOf(modelType); running; running = runningOf(modelType)) {
        if (!force) {
          running.wasRequestedAgain = true;
          return { canProceed: false };
        }
        await running.ended;
      }
      let end = (): void => undefined;
      const ended = new Promise<void>((resolve) => {
        end = resolve;
      });
      const operationId = String(++lastId);
      operations.set(operationId, { modelType, wasRequestedAgain: false, ended, end });
      return { canProceed: true, operationId };
    },

    completeOperation(operationId, success) {
      const operation = operations.get(operationId);
      if (!operation) return { reboundOperations: [] };
      operations.delete(operationId);
      operation.end();
      const { modelType, wasRequestedAgain } = operation;
      const comesBack = wasRequestedAgain && enableRebound && (success || criticalOperations.includes(modelType));
      return { reboundOperations: comesBack ? [{ modelType }] : [] };
    },
  };
}
