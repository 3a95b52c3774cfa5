import { logger } from '@/core/log/logger';
import { isObject, type PlainObject, textsIn } from '@/core/util/objects';
import type { CommandServices } from './services';

const log = logger('Actions');

/** The card programs that an action names, by themselves or through a merchant. Any card of theirs will do. */
export async function findNeededMasterIds(
  data: PlainObject,
  { merchantRepository }: Pick<CommandServices, 'merchantRepository'>,
): Promise<readonly string[]> {
  const { cardMasterIds, merchantId, requires } = data;
  const named = textsIn(cardMasterIds ?? (isObject(requires) ? requires.cardMasterIds : undefined));
  if (named.length > 0 || typeof merchantId !== 'string' || !merchantId) return named;
  try {
    return textsIn((await merchantRepository.findById(merchantId))?.cardMasterIds);
  } catch (cause) {
    log.warn('merchant.expansion.failed', { merchantId }, cause);
    return [];
  }
}
