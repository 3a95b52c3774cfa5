import { AppError, Source } from '@/core/errors/appError';
import { Service, SYSTEM } from '@/core/errors/codes';
import type { PlainObject } from '@/core/util/objects';

/** Failures of the network and refusals keep their code; any other becomes one of cards. */
export async function orCardFailure<R>(
  details: PlainObject,
  work: () => Promise<R>,
  code: string = SYSTEM.SYSTEM_CARD_ERROR,
): Promise<R> {
  try {
    return await work();
  } catch (cause) {
    throw cause instanceof AppError ? cause : new AppError({ code, source: Source.BACKEND, details, cause });
  }
}

export const invalid = (code: string, details: PlainObject, message?: string): AppError =>
  new AppError({ code, message, source: Source.VALIDATION, details });

export const cardMissing = (details: PlainObject): AppError => invalid(Service.CARD.CARD_NOT_FOUND, details);
