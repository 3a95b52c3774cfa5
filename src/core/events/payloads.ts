/** Builders of event data that several areas share. */
import type { EventSource } from './bus';

export function createEventData<Data extends object>(data: Data, source: EventSource): Data & { source: EventSource } {
  return { ...data, source };
}

/** Followers read the fields directly, so they stay at the top level. */
export function createSystemEventData<Data extends object>(data: Data): Data {
  return { ...data };
}
