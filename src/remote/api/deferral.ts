/**
 * The way from a failed call to the queue of deferred operations. The queue sends its own work
 * through these calls, so it makes itself known here instead of being imported.
 */
import type { PlainObject } from '@/core/util/objects';
import type { Deferrable, DeferralOptions } from './types';

export interface DeferredQueue {
  /** The id of the kept operation, or nothing when the queue is full. */
  add(operation: string, data: PlainObject, options?: DeferralOptions): string | null | undefined;
}

let queue: DeferredQueue | null = null;

export function setDeferredQueue(next: DeferredQueue | null): void {
  queue = next;
}

/** False when nobody keeps the operation; the call has then failed like any other. */
export function deferOperation({ operation, data, options }: Deferrable): boolean {
  return Boolean(queue?.add(operation, data, options));
}
