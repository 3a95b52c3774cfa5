import { useMemo, useRef } from 'react';
import type { Awaited } from '@/cards/presentation/cardStep';
import { tellApart } from '@/cards/presentation/initials';
import { useOptimizedCardsBadges } from '@/cards/presentation/useOptimizedCardsBadges';
import { isOver } from '@/core/time/period';
import { useBuilt } from '@/core/util/useBuilt';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Results } from '@/platform/database/types';
import { useFindableOn } from '@/widgets/findable';
import type { CardListItem, Giving } from './projection';

/** How much is new and that it is over can be done without. The rest says which card it is, and whether it can be used. */
export interface CardListBadge {
  readonly unread: number;
  /** What can be used. */
  readonly total: number;
  readonly expired: boolean;
  /** Tells several cards of one brand apart. */
  readonly label?: string;
  /** Somebody else is to use the card from now on. */
  readonly giving?: Giving;
  /** Nobody can use the card before. */
  readonly awaits?: Awaited;
}

const NO_BADGE: CardListBadge = { unread: 0, total: 0, expired: false };

type LabelledCard = Pick<CardListItem, 'id' | 'masterId' | 'userDisplayName' | 'isCustomCard'>;

function labelCards(cards: readonly LabelledCard[]): ReadonlyMap<string, string> {
  const signs = tellApart(
    cards.map(({ id, masterId, userDisplayName, isCustomCard }) => ({
      id,
      holder: userDisplayName,
      group: isCustomCard ? undefined : masterId,
    })),
  );
  return new Map([...signs].map(([id, { initials, place }]) => [id, initials ?? String(place + 1)]));
}

const isSame = (one: CardListBadge, other: CardListBadge): boolean =>
  Object.entries(one).every(([name, value]) => value === Reflect.get(other, name));

/**
 * What stands over the faces of the listed cards, made of these records. A badge that stays the same is the same
 * object.
 */
export function useCardBadges(
  cards: readonly CardListItem[],
  rawCards: Results<Card>,
  rawMasters: Results<CardMaster>,
): (cardId: string) => CardListBadge {
  const ids = cards.map(({ id }) => id).sort();
  const cardIds = useBuilt(ids, () => ids);
  const counts = useOptimizedCardsBadges(cardIds, useFindableOn(rawCards, rawMasters, 'open'));
  const labels = useMemo(() => labelCards(cards), [cards]);
  const known = useRef<ReadonlyMap<string, CardListBadge>>(new Map());

  return useMemo(() => {
    const now = Date.now();
    known.current = new Map(
      cards.map(({ id, endTime, giving, awaits }) => {
        const before = known.current.get(id);
        const badge: CardListBadge = {
          unread: counts.get(id)?.total.unread ?? 0,
          total: counts.get(id)?.total.valid ?? 0,
          expired: isOver(endTime, now),
          label: labels.get(id),
          giving,
          awaits,
        };
        return [id, before && isSame(before, badge) ? before : badge];
      }),
    );
    const badges = known.current;
    return (cardId) => badges.get(cardId) ?? NO_BADGE;
  }, [cards, counts, labels]);
}
