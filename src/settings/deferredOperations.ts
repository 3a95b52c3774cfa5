/**
 * Writes to the server that failed offline and wait for the network. Their queue belongs to the
 * remote floor; the app registers it when it starts.
 *
 * They are not handed over by event: the queue follows events only from the later start phases
 * on, and what fails before that would be lost.
 */
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';

export interface DeferOptions {
  /** "medium" unless given. */
  priority?: 'high' | 'medium' | 'low';
  maxRetries?: number;
  /** Milliseconds. */
  expiresIn?: number;
  /** Milliseconds. */
  initialDelay?: number;
}

export interface DeferredOperations {
  /** The operation's id, or nothing when the queue is full. */
  add(operation: string, data: PlainObject, options?: DeferOptions): string | null | undefined;
}

const log = logger('deferredOperations');

let queue: DeferredOperations | null = null;

export function setDeferredOperations(next: DeferredOperations | null): void {
  queue = next;
}

/** False when the operation could not be queued. */
export function deferOperation(operation: string, data: PlainObject, options?: DeferOptions): boolean {
  if (!queue) log.warn('No queue for deferred operations', { operation });
  return Boolean(queue?.add(operation, data, options));
}
