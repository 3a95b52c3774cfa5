/** Live: what people find in their wallet, all that is open or only what they have not seen yet. */

import { useBuilt } from '@/core/util/useBuilt';
import { useCardMastersForCards } from '@/data/hooks/cardMasters';
import { useEffectiveCards } from '@/data/hooks/cards';
import { useRealm, useRealmQuery, useRecordTime } from '@/data/hooks/live';
import type { Message } from '@/data/records/message';
import type { Offer } from '@/data/records/offers/offer';
import type { Reward } from '@/data/records/rewards/reward';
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

export function useFindable(which: Which): Findable {
  const cards = useEffectiveCards();
  const wallet = [cards, useCardMastersForCards(cards)];
  return {
    offers: useFindableOf('Offer', which, wallet),
    rewards: useFindableOf('Reward', which, wallet),
    messages: useFindableOf('Message', which, wallet),
  };
}
