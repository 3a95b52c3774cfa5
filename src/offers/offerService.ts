/** What the person does with offers and tickets: looks at them, uses them, asks for new ones. */

import { AppError, Source } from '@/core/errors/appError';
import { REPOSITORY } from '@/core/errors/codes';
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PartyServices } from '@/core/services';
import { isAhead, isDue } from '@/core/time/period';
import { groupBy } from '@/core/util/groupBy';
import { getField, getText, objectsIn, type PlainObject } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import { toPlainObject } from '@/data/records/base/stringified';
import type { Offer } from '@/data/records/offers/offer';
import { type OfferDisplayState, OfferState } from '@/data/records/offers/offerVocabulary';
import type { Position } from '@/location/types';
import type { Stored } from '@/platform/database/types';
import type { RemoteService } from '@/remote/service';
import type { OfferEngagement } from './engagement/engagement';
import { type OfferPresentation, presentOffer } from './engagement/presentation';
import { groupTickets } from './lists/ticketOrder';
import type { OfferRepositoryService } from './offerRepository';
import { OfferRecords } from './records/offerRecords';
import { countOffers, type OfferStats } from './records/offerStats';
import { followPending } from './records/pendingOffers';
import {
  type AuthorizationData,
  type AuthorizedScope,
  type RedemptionCards,
  validateAuthorizationScope,
  validateChannelAuthorization,
  validateOfferLocation,
  validateSpotRequirements,
} from './redemption/checks';
import {
  type RedemptionOptions,
  type RedemptionReport,
  type RedemptionResult,
  Redemptions,
} from './redemption/redemptions';

/** What brought the news to the person. */
interface NotificationContext {
  channel?: string;
  campaign?: string;
  source?: string;
}

/** By the ids of cards, then by those of the offers' templates. */
type OffersOfCards = Readonly<Record<string, Readonly<Record<string, readonly Stored<Offer>[]>>>>;

const EMITTER = 'OfferService';

export class OfferService extends OfferRecords {
  readonly groupTickets = groupTickets;

  private readonly session = new AbortController();
  private readonly underway = new SharedRuns<RedemptionResult>();
  private readonly asked = new SharedRuns<Stored<Offer>[]>();
  private readonly redemptions: Redemptions;
  private releases: ReadonlyArray<() => void> = [];

  constructor(
    offerRepository: OfferRepositoryService,
    private readonly cardRepository: RedemptionCards,
    private readonly cardMasterRepository: Pick<PartyServices['cardMasterRepository'], 'findById'>,
    eventEmitter: EventBus,
    private readonly remoteService: RemoteService,
  ) {
    super(offerRepository, eventEmitter);
    const { signal } = this.session;
    this.redemptions = new Redemptions(offerRepository, cardRepository, eventEmitter, remoteService, signal);
  }

  /** What begins today is there before anybody looks, also without a network. */
  async initialize(): Promise<void> {
    this.releases = [
      this.eventEmitter.on(Events.OFFER_VIEW, this.handleOfferView),
      this.eventEmitter.on(Events.APP_FOREGROUNDED, () => this.activateDue()),
      followPending(() => {
        this.activateDue().catch((cause: unknown) => this.log.warn('Offers could not begin', {}, cause));
      }),
    ];
    await this.activateDue();
  }

  /** With the end of the session nothing that still waits for an answer goes on. */
  dispose(): void {
    this.session.abort();
    for (const release of this.releases) release();
  }

  findByMasterId(masterId: string): Promise<Stored<Offer>[]> {
    return this.offerRepository.findByMasterId(masterId);
  }

  findByMasterIds(masterIds: readonly string[]): Promise<Stored<Offer>[]> {
    return this.offerRepository.findByMasterIds(masterIds);
  }

  /** What the person has not looked at, by card and kind of offer. */
  async getUnreadsByCardAndMaster(cardId?: string, kinds: readonly string[] = []): Promise<OffersOfCards> {
    const unread = await this.offerRepository.findOnCards('unseen', cardId);
    const wanted = unread.filter(({ kind }) => kinds.length === 0 || !kind || kinds.includes(kind));
    const byCard = groupBy(wanted, (offer) => offer.cardId ?? '');
    return Object.fromEntries(
      [...byCard].map(([id, offers]) => [id, Object.fromEntries(groupBy(offers, ({ masterId }) => masterId))]),
    );
  }

  /** What is good for something, the first to end in front. With a merchant also what theirs is on other cards. */
  async getValidOffers(cardId?: string, startedOnly = false, merchantId?: string): Promise<Stored<Offer>[]> {
    const endOf = ({ endTime }: Offer): number => endTime?.getTime() ?? Number.MAX_VALUE;
    return (await this.offerRepository.findOnCards('open'))
      .filter((offer) => !(startedOnly && isAhead(offer.startTime)))
      .filter((offer) => !cardId || offer.cardId === cardId || (merchantId && offer.merchantId === merchantId))
      .sort((one, other) => endOf(one) - endOf(other));
  }

  /** Of one card, or of each that has something unread. */
  getStats(): Promise<Readonly<Record<string, OfferStats>>>;
  getStats(cardId: string): Promise<OfferStats>;
  async getStats(cardId?: string): Promise<Readonly<Record<string, OfferStats>> | OfferStats> {
    const [unread, valid] = await Promise.all([
      this.offerRepository.findOnCards('unseen', cardId),
      this.offerRepository.findOnCards('open', cardId),
    ]);
    const stats = countOffers(unread, valid);
    return cardId === undefined ? stats : (stats[cardId] ?? { valid: 0, unread: 0 });
  }

  /**
   * Uses an offer or a ticket once, or fails with the reason. Whoever asks again while that goes on
   * gets the same answer.
   */
  redeemOffer(id: string, personId: string, options: RedemptionOptions = {}): Promise<RedemptionResult> {
    return this.underway.run(id, async () => {
      const result = await this.redemptions.redeem(id, personId, options);
      await this.acceptGifts([id]);
      return result;
    });
  }

  /** Whether a shop's code or tag, as it was read, lets the offer be used. This and the next three fail with the reason. */
  validateChannelAuthorization(offer: Offer, channel: string, authorizationData?: AuthorizationData): Promise<void> {
    return validateChannelAuthorization(offer, { channel, authorizationData }, this.cardRepository);
  }

  /** Whether the code is for this offer at all. */
  validateAuthorizationScope(offer: Offer, data: AuthorizedScope): Promise<void> {
    return validateAuthorizationScope(offer, data, this.cardRepository);
  }

  async validateOfferLocation(offer: Offer, position: Position, spot?: PlainObject): Promise<void> {
    validateOfferLocation(offer, position, spot);
  }

  async validateSpotRequirements(offer: Offer, spot: PlainObject): Promise<void> {
    validateSpotRequirements(offer, spot);
  }

  /** Only the queue: the use is marked here, and the server has not answered yet. */
  deliverReport(report: RedemptionReport, personId: string): Promise<void> {
    return this.redemptions.deliver(report, personId);
  }

  /** Asks the server for offers of a kind, and answers those that the person has then. */
  requestOffer(cardMasterId: string, cardId: string, offerMasterId: string, quantity = 1): Promise<Stored<Offer>[]> {
    const request = { id: cardMasterId, cardId, offerId: offerMasterId, quantity };
    return this.asked.run(JSON.stringify(request), async () => {
      const reply = await this.remoteService.call('Offer', 'request', request, { signal: this.session.signal });
      const named = (getField(reply, 'offerIds', 'list') ?? []).filter((id) => typeof id === 'string');
      const brought = objectsIn(getField(reply, 'sync', 'list')).map((row) => getText(row, 'id'));
      const ids = [...new Set([...named, ...brought])].filter((id) => id !== undefined);
      const found = await Promise.all(ids.map((id) => this.offerRepository.findByIdWithDiscount(id)));
      const offers = found.filter((offer) => offer !== null);
      const news = { cardMasterId, cardId, offerMasterId, quantity, offerIds: offers.map(({ id }) => id) };
      this.eventEmitter.emit(Events.ACTION_OFFER_REQUEST_COMPLETED, news, EMITTER);
      return offers;
    });
  }

  /** The person has been told of them; `view` when they were looked at, too. */
  async markOffersAsNotified(
    idList: readonly string[],
    notified = new Date(),
    view = false,
    context: NotificationContext = {},
  ): Promise<void> {
    if (idList.length === 0) return;
    const offers = await this.offerRepository.markOffersAsNotified(idList, notified);
    const notificationDetails = {
      notificationType: context.channel,
      campaignId: context.campaign,
      segmentId: context.source,
    };
    const source = EventSource.SYSTEM;
    for (const { id: offerId } of offers) {
      this.eventEmitter.emit(Events.OFFER_UPDATED, { offerId, source }, EMITTER);
      const news = { offerId, notifiedAt: notified.toISOString(), view, source, notificationDetails };
      this.eventEmitter.emit(Events.OFFER_NOTIFIED, news, EMITTER);
    }
    const report = { idList, at: notified.getTime(), view };
    // Waits for the network if it has to: it can be the person's yes to a gift.
    this.remoteService
      .call('Offer', 'notified', report, { deferrable: { operation: 'offers_notified', data: report } })
      .catch((cause) => this.log.warn('notified_sync.failed', { idList }, cause));
  }

  /** The first look at a friend's gift is the yes to it, and so is its use: it can't be taken back any more. */
  async acceptGifts(ids: readonly string[]): Promise<void> {
    const offers = await this.offerRepository.findByIds(ids);
    const gifts = offers.filter(({ sharer, when }) => sharer && !when?.viewed);
    await this.markOffersAsNotified(
      gifts.map(({ id }) => id),
      new Date(),
      true,
    );
  }

  /** Whoever has seen one of several like ones has seen them all. */
  async markOfferAsViewed(offerId: string): Promise<void> {
    const offer = await this.offerRepository.findById(offerId);
    if (!offer || offer.when?.viewed) return;
    const { cardId, masterId } = offer;
    // Accepts this gift alone: the giver can still take back the others that look the same.
    await this.acceptGifts([offerId]);
    const like = { cardId, masterId, isActive: true, limit: Number.POSITIVE_INFINITY };
    const unseen = (await this.offerRepository.findWithOptions(like)).filter(
      ({ deletedAt, when }) => !deletedAt && !when?.viewed,
    );
    const viewed = new Date();
    const marked = await this.offerRepository.change(
      unseen.map(({ id }) => id),
      ({ when }) => ({ when: { ...toPlainObject(when), viewed } }),
    );
    for (const { id } of marked) {
      if (id !== offerId) {
        const news = { offerId: id, cardId, interactionType: 'view', firstView: true, source: EventSource.USER };
        this.eventEmitter.emit(Events.OFFER_INTERACTION, news, EMITTER);
      }
      const update = { offerId: id, cardId, changes: { cardId }, source: EventSource.SYSTEM };
      this.eventEmitter.emit(Events.OFFER_UPDATED, update, EMITTER);
    }
  }

  /** Removes for good what has served its time, and lets begin what has come into it. */
  async cleanupOffers(): Promise<void> {
    const now = new Date();
    const past = (await this.offerRepository.find({ includeSoftDeleted: true }))
      .filter(({ purgeTime }) => isDue(purgeTime, now))
      .map(({ id }) => id);
    const failures: unknown[] = [];
    for (const id of past) {
      await this.offerRepository.delete(id, { hard: true }).catch((cause: unknown) => failures.push(cause));
    }
    await this.activateDue();
    if (failures.length > 0) throw failures[0];
  }

  /** What the pop-up shows of the first of the offers. */
  async prepareEngage({ data }: OfferEngagement): Promise<OfferEngagement['data'] & OfferPresentation> {
    const [offerId = ''] = data.ids;
    const offer = await this.offerRepository.findById(offerId);
    if (!offer) {
      const details = { offerId, reason: 'not_found_for_engagement' };
      throw new AppError({ code: REPOSITORY.REPOSITORY_NOT_FOUND, source: Source.VALIDATION, details });
    }
    const card = offer.cardId ? await this.cardRepository.findById(offer.cardId) : null;
    const master = await this.cardMasterRepository.findById(card?.masterId ?? offer.masterId);
    return { ...data, ...presentOffer(offer, master, data.ids.length) };
  }

  private readonly handleOfferView = async ({ id }: { id?: string }): Promise<void> => {
    if (!id) return;
    try {
      await this.markOfferAsViewed(id);
    } catch (cause) {
      this.log.warn('handleOfferView.failed', { offerId: id }, cause);
    }
  };

  private async activateDue(): Promise<void> {
    const now = new Date();
    const pending = await this.offerRepository.findWhere('state == $0', OfferState.PENDING);
    const due = pending.filter(
      ({ startTime, activeTime, purgeTime }) =>
        !isDue(purgeTime, now) && (isDue(startTime, now) || isDue(activeTime, now)),
    );
    const state: OfferDisplayState = OfferState.ACTIVE;
    const begun = await this.offerRepository.change(
      due.map(({ id }) => id),
      ({ when, activeTime, startTime }) => ({
        state,
        when: { ...toPlainObject(when), issued: activeTime ?? startTime ?? now },
      }),
    );
    for (const { id: offerId, cardId } of begun) {
      const update = { offerId, cardId, changes: { cardId, state }, source: EventSource.SYSTEM };
      this.eventEmitter.emit(Events.OFFER_UPDATED, update, EMITTER);
    }
  }
}

export const createOfferService = (...given: ConstructorParameters<typeof OfferService>): OfferService =>
  new OfferService(...given);

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** `changes` only for those that a bag may have to follow. */
    [Events.OFFER_UPDATED]: { offerId: string; cardId?: string | null; changes?: PlainObject };
    [Events.OFFER_VIEW]: { id: string; cardId?: string | null; first: boolean };
    [Events.OFFER_REDEEM]: {
      offerId: string;
      personId: string;
      channel?: string;
      authorizationData?: object;
      redeemedAt: string;
    };
    [Events.ACTION_OFFER_REQUEST_COMPLETED]: {
      cardMasterId: string;
      cardId: string;
      offerMasterId: string;
      quantity: number;
      offerIds: readonly string[];
    };
  }
}

declare module '@/core/services' {
  interface PartyServices {
    offerService: OfferService;
  }
}
