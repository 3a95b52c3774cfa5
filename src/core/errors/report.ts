import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PlainObject } from '@/core/util/objects';
import { toAppError } from './appError';

const log = logger('errors.helpers');

/** Announces a failure; `feature` names the area it happened in ("payment", "SharingService.share"). */
export function emitError(error: unknown, feature: string): void {
  const { code, message } = toAppError(error);
  emitSystemEvent(Events.SYSTEM_ERROR, { feature, reason: `${code}: ${message}` }, EventSource.SYSTEM);
}

/** Logs a failure with its code, so that expected ones leave no record. */
export function logError(error: unknown, context: PlainObject = {}): void {
  const { code, message, source, details } = toAppError(error);
  const { status } = details;
  log.error(message, { code, source, ...(typeof status === 'number' && { statusCode: status }), details, ...context });
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** A start that failed names itself in `bootstrapContext`. */
    [Events.SYSTEM_ERROR]: { feature?: string; reason?: string; error?: unknown; bootstrapContext?: string };
  }
}
