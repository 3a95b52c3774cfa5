/** The person's cards, and what lies on them, as entries of the phone's search. */
import { findCardFacts } from '@/cards/cardFinding';
import { APP_SCHEME } from '@/core/settings/appAddresses';
import { forEachWhenIdle } from '@/core/util/slices';
import { type Card, CardQuery } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { type Message, MessageKind } from '@/data/records/message';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import {
  selectMessagePreviewImageUrl,
  selectOfferListImageUrl,
  selectRewardSpotlightHeroImageUrl,
} from '@/data/records/pictures';
import type { Reward } from '@/data/records/rewards/reward';
import type { Database, Stored } from '@/platform/database/types';
import type { SearchItem } from '@/platform/searchIndex/types';
import type { RecordType } from '@/widgets/kinds';
import { findRecords, type OnCard } from '@/widgets/onCards';
import { cardKeywords, messageKeywords, offerKeywords, receiptKeywords, rewardKeywords } from './keywords';
import { describeCard, describeMessage, describeOffer, describeReceipt, describeReward } from './texts';

export const DOMAINS = ['card', 'offer', 'message', 'reward'] as const;
export type Domain = (typeof DOMAINS)[number];

/** The newest of each kind. */
const MOST = { offer: 50, message: 100, reward: 50 };
/** What is added at once when the app is left. */
const MOST_URGENT = 5;

const linkTo = (kind: string, id: string, cardId?: string | null): string =>
  `${APP_SCHEME}//${kind}/to?id=${encodeURIComponent(id)}${cardId ? `&cardId=${encodeURIComponent(cardId)}` : ''}`;

const timeOf = (time: Date | null | undefined): number => time?.getTime() ?? 0;

const identify = (kind: string, { id, cardId }: Pick<Offer, 'id' | 'cardId'>, prefix = kind) => ({
  id,
  uniqueIdentifier: `${prefix}.${id}::${cardId}`,
  contentUrl: linkTo(kind, id, cardId),
});

/** One record each time somebody asks, until `most` are found; null for one that can't be shown, or has gone meanwhile. */
function* describe<T>(
  records: readonly Stored<T>[],
  most: number,
  read: (record: Stored<T>) => SearchItem | null,
): Generator<SearchItem | null> {
  let count = 0;
  for (const record of records) {
    if (count === most) return;
    const item = record.isValid() ? read(record) : null;
    if (item) count += 1;
    yield item;
  }
}

export class SearchEntries {
  constructor(private readonly database: Database) {}

  /** Between two frames: to describe hundreds of records takes longer than one. */
  async build(domain: Domain, signal?: AbortSignal): Promise<SearchItem[]> {
    const items: SearchItem[] = [];
    await forEachWhenIdle(this.each(domain), (item) => item && items.push(item), signal);
    return items;
  }

  private each(domain: Domain): Iterable<SearchItem | null> {
    const now = Date.now();
    switch (domain) {
      case 'card':
        return describe([...this.cards], Number.POSITIVE_INFINITY, (card) => this.ofCard(card));
      case 'offer':
        return describe(this.offers, MOST.offer, (offer) => this.ofOffer(offer, now));
      case 'message':
        return describe(this.messages, MOST.message, (message) => this.ofMessage(message));
      case 'reward': {
        const rewards = this.newest<Reward>('Reward', ({ createdAt }) => timeOf(createdAt));
        return describe(rewards, MOST.reward, (reward) => this.ofReward(reward, now));
      }
    }
  }

  /** Offers that end soonest, and messages that nobody has read. */
  buildUrgent(): SearchItem[] {
    const now = Date.now();
    const endOf = ({ endTime }: Offer): number => timeOf(endTime) || Number.MAX_SAFE_INTEGER;
    const isRead = ({ when }: Message): number => (when?.viewed ? 1 : 0);
    const offers = this.offers.sort((one, other) => endOf(one) - endOf(other));
    const messages = this.messages.sort((one, other) => isRead(one) - isRead(other));
    return [
      ...describe(offers, MOST_URGENT, (offer) => this.ofOffer(offer, now)),
      ...describe(messages, MOST_URGENT, (message) => this.ofMessage(message)),
    ].filter((item) => item !== null);
  }

  private get cards() {
    return this.database.objects<Card>('Card').filtered(CardQuery.effective);
  }

  private get offers() {
    return this.newest<Offer>('Offer', ({ when }) => timeOf(when?.issued));
  }

  private get messages() {
    return this.newest<Message>('Message', ({ createdAt }) => timeOf(createdAt));
  }

  /** Of those that are of use, and on a card: the texts invite to use them. */
  private newest<T extends OnCard>(type: RecordType, timeFor: (record: T) => number): Stored<T>[] {
    return findRecords<T>(this.database, type, 'open')
      .filter(({ cardId }) => cardId)
      .sort((one, other) => timeFor(other) - timeFor(one));
  }

  private masterOf(masterId: string | null | undefined): Stored<CardMaster> | null {
    return masterId ? this.database.objectForPrimaryKey<CardMaster>('CardMaster', masterId) : null;
  }

  private masterOfCard(cardId: string | null): Stored<CardMaster> | null {
    return this.masterOf(this.database.objectForPrimaryKey<Card>('Card', cardId ?? '')?.masterId);
  }

  private ofCard(card: Stored<Card>): SearchItem | null {
    const master = this.masterOf(card.masterId);
    if (!master) return null;
    const shown = describeCard(card, master);
    if (!shown.title) return null;
    return {
      ...shown,
      id: card.id,
      domain: 'card',
      keywords: cardKeywords(card, master, shown.title),
      imageUrl: findCardFacts(card, master).pictureUrl,
      contentUrl: linkTo('card', card.id),
    };
  }

  private ofOffer(offer: Stored<Offer>, now: number): SearchItem | null {
    const master = this.masterOfCard(offer.cardId);
    const shown = describeOffer(offer, master, now);
    return (
      shown && {
        ...shown,
        ...identify(offer.kind === OfferKind.TICKET ? 'ticket' : 'offer', offer, 'offer'),
        domain: 'offer',
        keywords: offerKeywords(offer, master),
        imageUrl: selectOfferListImageUrl(offer),
      }
    );
  }

  private ofMessage(message: Stored<Message>): SearchItem | null {
    const master = this.masterOfCard(message.cardId);
    const isReceipt = message.kind === MessageKind.RECEIPT;
    const shown = isReceipt ? describeReceipt(message, master) : describeMessage(message, master);
    return (
      shown && {
        ...shown,
        ...identify(isReceipt ? 'receipt' : 'message', message),
        domain: 'message',
        keywords: isReceipt ? receiptKeywords(message, master) : messageKeywords(message, master),
        imageUrl: selectMessagePreviewImageUrl(message),
      }
    );
  }

  private ofReward(reward: Stored<Reward>, now: number): SearchItem {
    const master = this.masterOfCard(reward.cardId);
    return {
      ...describeReward(reward, master, now),
      ...identify('reward', reward),
      domain: 'reward',
      keywords: rewardKeywords(reward, master),
      imageUrl: selectRewardSpotlightHeroImageUrl(reward),
    };
  }
}
