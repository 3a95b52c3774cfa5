/** Ask for records by event, as anybody does, and settle when the server has answered or can't be asked. */
import { globalEventEmitter as bus, type EventPayloads } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';

const EMITTER = 'awaitRecords';

/** The first that `follow` tells; null when `signal` says that nobody waits any more. */
function firstOf<T>(signal: AbortSignal, follow: (tell: (value: T) => void) => () => void): Promise<T | null> {
  return new Promise((resolve) => {
    const end = (value: T | null): void => {
      stop();
      signal.removeEventListener('abort', giveUp);
      resolve(value);
    };
    const giveUp = (): void => end(null);
    const stop = follow(end);
    signal.addEventListener('abort', giveUp);
    if (signal.aborted) giveUp();
  });
}

type FetchOutcome = EventPayloads[typeof Events.SYNC_FETCH_COMPLETED];

export function fetchRecords(model: string, ids: readonly string[], signal: AbortSignal): Promise<FetchOutcome | null> {
  const answered = firstOf<FetchOutcome>(signal, (tell) =>
    bus.on(Events.SYNC_FETCH_COMPLETED, (outcome) => {
      if (outcome.model === model && ids.every((id) => outcome.ids.includes(id))) tell(outcome);
    }),
  );
  bus.emit(Events.SYNC_FETCH_REQUESTED, { model, ids }, EMITTER);
  return answered;
}

/** For records whose ids nobody knows. Answers whether all models came. */
export function syncModels(models: readonly string[], signal: AbortSignal): Promise<boolean | null> {
  const open = new Set(models);
  let isComplete = true;
  const answered = firstOf<boolean>(signal, (tell) =>
    bus.on(Events.SYNC_MODEL_COMPLETED, (outcome) => {
      for (const model of outcome.models) if (open.delete(model)) isComplete &&= outcome.success;
      if (open.size === 0) tell(isComplete);
    }),
  );
  bus.emit(Events.SYNC_MODEL_REQUESTED, { models }, EMITTER);
  return answered;
}
