import { translate, translateFromData } from '@/core/i18n/translate';
import { humanizeDurationMinutes } from '@/core/time/durationText';
import { asText, getField, getText } from '@/core/util/objects';
import { causeOf } from './actionErrors';
import { toAppError } from './appError';
import { isValidErrorCode, NETWORK, UNKNOWN } from './codes';

const FALLBACK_KEY = `err.${UNKNOWN.UNKNOWN_GENERIC}` as const;

/**
 * What a person reads about a failure; the options fill the text's placeholders. A code that says no more than that
 * something went wrong leaves the word to what lies below it.
 */
export function errMessage(errorOrCode: unknown, options?: Record<string, unknown>): string {
  const written = getText(errorOrCode, 'userMessage') || getText(errorOrCode, 'originalError.userMessage');
  if (written) return written;
  const code = asText(errorOrCode) ?? getText(errorOrCode, 'code');
  const minutes = Math.ceil((getField(errorOrCode, 'details.retryAfterMs', 'number') ?? 0) / 60_000);
  // Whoever has to wait for longer than a moment wants to know how long.
  if (code === NETWORK.REQUEST_RATE_LIMITED && minutes > 1)
    return translate('common.tryAgainIn', { time: humanizeDurationMinutes(minutes, translate) });
  const key = isValidErrorCode(code) ? `err.${code}` : FALLBACK_KEY;
  const text = translateFromData(key, options);
  const usual = translate(FALLBACK_KEY, options);
  if (text !== key && text !== usual) return text;
  const cause = causeOf(errorOrCode);
  return cause === undefined ? usual : errMessage(cause, options);
}

/** A failure in the shape that applet pages get. */
export function errForApplet(error: unknown): { code: string; message: string } {
  const failure = toAppError(error);
  return { code: failure.code, message: errMessage(failure) };
}
