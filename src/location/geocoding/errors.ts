import { AppError, Source } from '@/core/errors/appError';

export const geocodingError = (code: string, message: string, cause?: unknown): AppError =>
  new AppError({ code, message, source: Source.DEVICE, cause });
