import type { CardCategory } from '@/cards/categories/categories';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useEffectiveCards } from '@/data/hooks/cards';
import type { Card } from '@/data/records/cards/card';
import type { Results } from '@/platform/database/types';
import { filterPinned, PIN_TAG_PREFIX } from './pins';

const pinned = (cards: Results<Card>): Results<Card> => cards.filtered('ANY tags.user BEGINSWITH $0', PIN_TAG_PREFIX);

/** A category of its own for pinned cards, while there are any. */
export function useTopCategory(): CardCategory | null {
  const { t } = useTranslation();
  const cards = useEffectiveCards(pinned);
  if (filterPinned([...cards]).length === 0) return null;
  return { id: 'top', category: 'top', displayName: t('card.categories.top') };
}
