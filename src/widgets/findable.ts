/** Live: what people find in their wallet, all that is open or only what they have not seen yet. */

import { useBuilt } from '@/core/util/useBuilt';
import { useCardMastersForCards } from '@/data/hooks/cardMasters';
import { useEffectiveCards } from '@/data/hooks/cards';
import { useRealm, useRealmQuery, useRecordTime } from '@/data/hooks/live';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Message } from '@/data/records/message';
import type { Offer } from '@/data/records/offers/offer';
import type { Reward } from '@/data/records/rewards/reward';
import type { Results } from '@/platform/database/types';
import type { RecordType } from './kinds';
import { type OnCard, queryOf, type Which, withinReach } from './onCards';

export interface Findable {
  readonly offers: readonly Offer[];
  readonly rewards: readonly Reward[];
  readonly messages: readonly Message[];
}

/** `wallet` decides whether a card leads there. */
function useFindableOf<T extends OnCard>(type: RecordType, which: Which, wallet: readonly unknown[]): readonly T[] {
  const database = useRealm();
  const now = useRecordTime();
  const candidates = useRealmQuery<T>(type, (all) => all.filtered(queryOf(type, which), now), [which, now]);
  return useBuilt([database, candidates, ...wallet], () => withinReach(database, type, candidates));
}

/** For whoever has read the cards that matter to it, and their programs, already. */
export const useFindableOn = (cards: Results<Card>, masters: Results<CardMaster>, which: Which): Findable => ({
  offers: useFindableOf('Offer', which, [cards, masters]),
  rewards: useFindableOf('Reward', which, [cards, masters]),
  messages: useFindableOf('Message', which, [cards, masters]),
});

export function useFindable(which: Which): Findable {
  const cards = useEffectiveCards();
  return useFindableOn(cards, useCardMastersForCards(cards), which);
}
