/** Builders and tests of event data that several areas share. */
import { isObject } from '@/core/util/objects';
import type { EventSource } from './bus';

export function createEventData<Data extends object>(data: Data, source: EventSource): Data & { source: EventSource } {
  return { ...data, source };
}

/** Followers read the fields directly, so they stay at the top level. */
export function createSystemEventData<Data extends object>(data: Data): Data {
  return { ...data };
}

export const createAnalyticsEventData = createSystemEventData;

export const isDeferredOperationEventData = (data: unknown): data is { operationId: string; operation: string } =>
  isObject(data) && typeof data.operationId === 'string' && typeof data.operation === 'string';

export const isNetworkConnectionEventData = (data: unknown): data is { isConnected: boolean } =>
  isObject(data) && typeof data.isConnected === 'boolean';
