import { getSpokenNames } from '@/cards/cardNames';
import { getBalanceText } from '@/cards/face/balance';
import { listTexts, type Translate } from '@/core/i18n/translate';
import type { CardListItem } from '../data/projection';
import type { CardListBadge } from '../data/useCardBadges';

/** What a row is called for those who don't see its picture. */
export const getRowLabel = (
  card: CardListItem,
  badge: CardListBadge,
  { t, locale }: { readonly t: Translate; readonly locale: string },
): string => {
  const { label, unread, expired, giving } = badge;
  const state = getStateText(badge, t);
  return listTexts(
    getSpokenNames(card),
    getBalanceText(card.front, locale),
    label,
    state,
    !giving && expired && t('card.expired'),
    !state && !expired && unread > 0 && t('card.list.unread', { count: unread }),
  );
};

/** Why a card is not simply one to use: somebody else has it, or it needs something first. */
export function getStateText({ giving, awaits, expired }: CardListBadge, t: Translate): string | undefined {
  if (giving) return t(`status.${giving}`);
  return awaits && !expired ? t(`card.list.awaits.${awaits}`) : undefined;
}

/** "!" for a card that has ended, whatever else is new about it. One that is given away, or not of use yet, has nothing new. */
export function getCountText({ unread, expired, giving, awaits }: CardListBadge): string | undefined {
  if (giving) return undefined;
  if (expired) return '!';
  if (unread === 0 || awaits) return undefined;
  return unread > 99 ? '99+' : String(unread);
}
