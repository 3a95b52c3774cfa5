/** The phone's failures with passkeys, as the app knows them. */
import { AppError, Source } from '@/core/errors/appError';
import { PASSKEY } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { PasskeyFailure, PasskeyFault } from '@/platform/passkeys/failure';

const log = logger('PasskeyService');

const deviceError = (code: string, cause: Error, message = cause.message): AppError =>
  new AppError({ code, message, source: Source.DEVICE, cause });

/** Answers any other failure as it came. */
export function toPasskeyError(cause: unknown, operation: string, bus: EventBus): unknown {
  if (!(cause instanceof PasskeyFailure)) return cause;
  if (cause.error === PasskeyFault.CANCELLED) {
    return deviceError(PASSKEY.PASSKEY_USER_CANCELLED, cause, 'User cancelled passkey operation');
  }
  if (cause.error === PasskeyFault.NO_CREDENTIALS) return deviceError(PASSKEY.PASSKEY_NOT_REGISTERED, cause);
  log.error('passkey.sdk.error', { operation, error: cause.error }, cause);
  if (cause.error === PasskeyFault.TIMED_OUT) {
    return deviceError(PASSKEY.PASSKEY_TIMEOUT, cause, cause.message || 'Passkey operation timed out');
  }
  if (cause.error === PasskeyFault.NOT_SUPPORTED) {
    bus.emit(Events.PASSKEY_CAPABILITIES_CHECKED, { supported: false });
    return deviceError(PASSKEY.PASSKEY_NOT_SUPPORTED, cause);
  }
  return cause;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.PASSKEY_CAPABILITIES_CHECKED]: { supported?: boolean };
  }
}
