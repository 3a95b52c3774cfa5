import { getSpokenNames } from '@/cards/cardNames';
import { getBalanceText } from '@/cards/face/balance';
import { listTexts, type Translate } from '@/core/i18n/translate';
import type { CardListItem } from '../data/projection';
import type { CardListBadge } from '../data/useCardBadges';

/** What a row is called for those who don't see its picture. */
export const getRowLabel = (
  card: CardListItem,
  { label, unread, expired }: CardListBadge,
  { t, locale }: { readonly t: Translate; readonly locale: string },
): string =>
  listTexts(
    getSpokenNames(card),
    getBalanceText(card.front, locale),
    label,
    expired && t('card.expired'),
    !expired && unread > 0 && t('card.list.unread', { count: unread }),
  );

/** "!" for a card that has ended, whatever else is new about it. */
export function getCountText({ unread, expired }: CardListBadge): string | undefined {
  if (expired) return '!';
  if (unread === 0) return undefined;
  return unread > 99 ? '99+' : String(unread);
}
