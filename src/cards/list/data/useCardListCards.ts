import { useMemo, useRef } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useCardMastersForCards } from '@/data/hooks/cardMasters';
import { useEffectiveCards } from '@/data/hooks/cards';
import type { Query } from '@/data/hooks/live';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { type CardListItem, projectCard } from './projection';

interface Projection {
  readonly card: Card;
  readonly master: CardMaster | undefined;
  readonly language: string;
  readonly item: CardListItem;
}

/**
 * The cards of the wallet, or a part of them, newest first, ready to draw.
 *
 * A record is another object once it has changed, so an unchanged card keeps its item, and its row
 * is not drawn again. Synchronisation also touches cards without a change that anybody could see:
 * those keep their item, too.
 */
export function useCardListCards(part?: Query<Card>) {
  const rawCards = useEffectiveCards(part);
  const rawMasters = useCardMastersForCards(rawCards);
  const { currentLanguage: language } = useTranslation();
  const known = useRef<ReadonlyMap<string, Projection>>(new Map());

  const cards = useMemo(() => {
    const masters = new Map(rawMasters.map((master) => [master.id, master]));
    const next = new Map<string, Projection>();
    const items = rawCards.map((card) => {
      const master = masters.get(card.masterId);
      const before = known.current.get(card.id);
      const isSame = before?.card === card && before.master === master && before.language === language;
      const projection = isSame
        ? before
        : { card, master, language, item: keepEqual(before, projectCard(card, master)) };
      next.set(card.id, projection);
      return projection.item;
    });
    known.current = next;
    return items;
  }, [rawCards, rawMasters, language]);

  return { cards, rawCards, rawMasters };
}

function keepEqual(before: Projection | undefined, item: CardListItem): CardListItem {
  const known = before?.item;
  if (!known || JSON.stringify({ ...known, modifiedAt: item.modifiedAt }) !== JSON.stringify(item)) return item;
  // Nobody sees when a card was changed: news of that alone is noted, and draws no row.
  known.modifiedAt = item.modifiedAt;
  return known;
}
