/** What the phone may show of a person's records outside of their cards: in its own search, or loaded ahead. */
import type { Database, Results } from '@/platform/database/types';
import type { Message } from './message';
import type { Offer } from './offers/offer';
import { OfferState } from './offers/offerVocabulary';
import type { Reward } from './rewards/reward';

type Source = Pick<Database, 'objects'>;

export const queryIndexableOffers = (database: Source): Results<Offer> =>
  database
    .objects<Offer>('Offer')
    .filtered(`visible == true && deletedAt == null && cardId != null && state != "${OfferState.CANCELLED}"`);

export const queryIndexableMessages = (database: Source): Results<Message> =>
  database
    .objects<Message>('Message')
    .filtered(
      'kind != "discover" && cardId != null && deletedAt == null && _disliked != true && (purgeTime == null || purgeTime > $0)',
      new Date(),
    );

export const queryIndexableRewards = (database: Source): Results<Reward> =>
  database.objects<Reward>('Reward').filtered('visible == true && deletedAt == null && cardId != null');
