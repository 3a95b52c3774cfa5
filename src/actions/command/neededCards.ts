import { logger } from '@/core/log/logger';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { CommandServices } from './services';

const log = logger('Actions');

export const textsOf = (value: unknown): readonly string[] =>
  Array.isArray(value) ? value.filter((item): item is string => typeof item === 'string' && item !== '') : [];

/** The card programs that an action names, by themselves or through a merchant. Any card of theirs will do. */
export async function findNeededMasterIds(
  data: PlainObject,
  { merchantRepository }: Pick<CommandServices, 'merchantRepository'>,
): Promise<readonly string[]> {
  const { cardMasterIds, merchantId, requires } = data;
  const named = textsOf(cardMasterIds ?? (isObject(requires) ? requires.cardMasterIds : undefined));
  if (named.length > 0 || typeof merchantId !== 'string' || !merchantId) return named;
  try {
    return textsOf((await merchantRepository.findById(merchantId))?.cardMasterIds);
  } catch (cause) {
    log.warn('merchant.expansion.failed', { merchantId }, cause);
    return [];
  }
}
