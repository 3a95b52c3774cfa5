import { AppError, Source } from '@/core/errors/appError';
import type { PlainObject } from '@/core/util/objects';

export const locationError = (code: string, message: string, cause?: unknown, details?: PlainObject): AppError =>
  new AppError({ code, message, source: Source.DEVICE, cause, details });
