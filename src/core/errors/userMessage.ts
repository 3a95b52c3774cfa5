import { translate, translateFromData } from '@/core/i18n/translate';
import { AppError, toAppError } from './appError';
import { isValidErrorCode, UNKNOWN } from './codes';

const FALLBACK_KEY = `err.${UNKNOWN.UNKNOWN_GENERIC}` as const;

/** What a person reads about a failure; the options fill the text's placeholders. */
export function errMessage(errorOrCode: unknown, options?: Record<string, unknown>): string {
  const code = errorOrCode instanceof AppError ? errorOrCode.code : errorOrCode;
  const key = isValidErrorCode(code) ? `err.${code}` : FALLBACK_KEY;
  const text = translateFromData(key, options);
  return text === key ? translate(FALLBACK_KEY, options) : text;
}

/** A failure in the shape that applet pages get. */
export function errForApplet(error: unknown): { code: string; message: string } {
  const failure = toAppError(error);
  return { code: failure.code, message: errMessage(failure) };
}
