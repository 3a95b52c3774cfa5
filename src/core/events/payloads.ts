/** Builders and tests of event data that several areas share. */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { EventSource } from './bus';

export function createEventData<Data extends object>(data: Data, source: EventSource): Data & { source: EventSource } {
  return { ...data, source };
}

/** Followers read the fields directly, so they stay at the top level. */
export function createSystemEventData<Data extends object>(data: Data): Data {
  return { ...data };
}

export function isNetworkConnectionEventData(value: unknown): value is PlainObject & { isConnected: boolean } {
  return isObject(value) && typeof value.isConnected === 'boolean';
}
