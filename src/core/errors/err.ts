import { isObject, type PlainObject } from '@/core/util/objects';

/** What every error of the app carries beside its message. */
export class Err extends Error {
  code?: string;
  statusCode?: number;
  details?: PlainObject;

  constructor(source?: unknown) {
    if (!isObject(source)) {
      super(typeof source === 'string' ? source : '');
      return;
    }
    const { code, message, statusCode, details } = source;
    super(String(message || code || ''));
    if (typeof code === 'string') this.code = code;
    if (typeof statusCode === 'number') this.statusCode = statusCode;
    this.details = isObject(details) ? details : {};
  }
}
