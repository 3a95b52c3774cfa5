import { getSpokenNames } from '@/cards/cardNames';
import { getBalanceText } from '@/cards/face/balance';
import { listTexts, type Translate } from '@/core/i18n/translate';
import type { CardListItem } from '../data/projection';
import type { CardListBadge } from '../data/useCardBadges';

/** What a row is called for those who don't see its picture. */
export const getRowLabel = (
  card: CardListItem,
  { label, unread, expired, giving }: CardListBadge,
  { t, locale }: { readonly t: Translate; readonly locale: string },
): string =>
  listTexts(
    getSpokenNames(card),
    getBalanceText(card.front, locale),
    label,
    giving && t(`status.${giving}`),
    !giving && expired && t('card.expired'),
    !giving && !expired && unread > 0 && t('card.list.unread', { count: unread }),
  );

/** "!" for a card that has ended, whatever else is new about it. One that is given away has nothing new for its giver. */
export function getCountText({ unread, expired, giving }: CardListBadge): string | undefined {
  if (giving) return undefined;
  if (expired) return '!';
  if (unread === 0) return undefined;
  return unread > 99 ? '99+' : String(unread);
}
