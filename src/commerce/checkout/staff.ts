/** Staff who order for somebody without a card get the credit: their own card holds a token that names them. */
import { logger } from '@/core/log/logger';
import { getText } from '@/core/util/objects';
import { decodeJWT } from '@/data/auth/jwt';
import { SecureStorageService } from '@/data/secure/secureStorage';
import type { Through } from '../through';

const log = logger('CheckoutOrchestrator');
const BEARER = 'Bearer ';

export async function resolveStaffAttribution(
  cardId: string,
): Promise<Pick<Through, 'attributedTo' | 'instrument'> | undefined> {
  try {
    const credential = await SecureStorageService.getCardCredential(cardId, 'remote', 'orvik');
    const authorization = getText(credential, 'Authorization');
    if (!authorization?.startsWith(BEARER)) return undefined;
    const claims = decodeJWT(authorization.slice(BEARER.length));
    const id = getText(claims, 'user.staffId');
    if (!id) return undefined;
    const userName = getText(claims, 'userName') ?? getText(claims, 'username') ?? getText(claims, 'user.email') ?? '';
    const userId = getText(claims, 'sub') ?? id;
    return { attributedTo: { type: 'staff', id, userId, userName }, instrument: { type: 'staffcard', id } };
  } catch (cause) {
    log.warn('No staff to credit', { cardId }, cause);
    return undefined;
  }
}
