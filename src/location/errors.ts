import { AppError, Source } from '@/core/errors/appError';
import { LOCATION } from '@/core/errors/codes';
import type { PlainObject } from '@/core/util/objects';

export const locationError = (code: string, message: string, cause?: unknown, details?: PlainObject): AppError =>
  new AppError({ code, message, source: Source.DEVICE, cause, details });

export const noResults = (message: string): AppError => locationError(LOCATION.LOCATION_NO_RESULTS, message);
