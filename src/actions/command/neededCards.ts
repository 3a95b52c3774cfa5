import { logger } from '@/core/log/logger';
import { extractContextRequirements, merchantToCardMasterIds } from './commandContext';
import type { CommandServices } from './services';

const log = logger('Actions');

/** The card programs that an action names, by themselves or through a merchant. Any card of theirs will do. */
export async function findNeededMasterIds(
  data: object,
  services: Pick<CommandServices, 'merchantRepository'>,
): Promise<readonly string[]> {
  const { cardMasterIds, merchantId } = extractContextRequirements(data);
  if (cardMasterIds.length > 0) return cardMasterIds;
  try {
    return await merchantToCardMasterIds(merchantId, services);
  } catch (cause) {
    log.warn('merchant.expansion.failed', { merchantId }, cause);
    return [];
  }
}
