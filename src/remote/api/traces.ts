/**
 * What came of a try that got no answer, as synchronisation has brought it since. By it the phone knows whether the
 * same request repeats that try or is meant anew: a gift that was taken back is given once more.
 */
import type { Until } from '@/core/settings/endpoints';
import type { PlainObject } from '@/core/util/objects';
import { getRealmInstance } from '@/data/database/handle';
import type { Message } from '@/data/records/message';
import type { Offer } from '@/data/records/offers/offer';
import { isOfferOpen } from '@/data/records/offers/offerQuery';
import type { Sharing } from '@/data/records/person/sharing';
import type { Reward } from '@/data/records/rewards/reward';
import { isRewardOpen } from '@/data/records/rewards/rewardQuery';
import type { Stored } from '@/platform/database/types';

interface Trace {
  readonly id: string;
  /** It was taken back, declined or used up. */
  readonly isOver: boolean;
}

function find<Found extends { id: string }>(
  model: string,
  condition: string,
  named: readonly unknown[],
  isOver: (record: Stored<Found>) => boolean,
): Trace[] {
  const made = getRealmInstance().objects<Found>(model);
  return [...made.filtered(condition, ...named)].map((record) => ({ id: record.id, isOver: isOver(record) }));
}

const ON_CARD = 'cardId == $0 && masterId == $1';

/** All records that such a request can have made, by its fields. */
const TRACES: Readonly<Record<Exclude<Until, 'minutes'>, (fields: PlainObject) => Trace[]>> = {
  Sharing: ({ id }) =>
    find<Sharing>('Sharing', 'sourceId == $0', [id], ({ when }) => Boolean(when?.cancelled || when?.declined)),
  Offer: ({ cardId, offerId }) =>
    find<Offer>('Offer', ON_CARD, [cardId, offerId], (offer) => !isOfferOpen(offer, new Date())),
  Reward: ({ cardId, rewardId }) =>
    find<Reward>('Reward', ON_CARD, [cardId, rewardId], (reward) => !isRewardOpen(reward, new Date())),
  Message: ({ cardId, messageId }) =>
    find<Message>('Message', 'cardId == $0 && templateId == $1', [cardId, messageId], (letter) => !!letter.deletedAt),
};

export const tracesOf = (until: Until | undefined, fields: PlainObject): readonly Trace[] =>
  until === undefined || until === 'minutes' ? [] : TRACES[until](fields);
