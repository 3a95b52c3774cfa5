/** The person's offers and tickets. They only ever come down; what is written here stays on the phone. */

import { messageOf } from '@/core/errors/caught';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PartyServices } from '@/core/services';
import { isOn as isWithinTime } from '@/core/time/period';
import { DatabaseManager } from '@/data/database/manager';
import { toPlainObject } from '@/data/records/base/stringified';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import { type Offer, OfferModel } from '@/data/records/offers/offer';
import { OfferDiscountModel } from '@/data/records/offers/offerParts';
import { OfferQuery } from '@/data/records/offers/offerQuery';
import { canCheckIn, hasUsesLeft, isSpendable } from '@/data/records/offers/offerState';
import { OfferKind, OfferState, RedemptionChannelType } from '@/data/records/offers/offerVocabulary';
import type { OperationContext, Values } from '@/data/repositoryBase/modelRepository';
import type { Database, Results, Stored } from '@/platform/database/types';
import { withinReach } from '@/widgets/onCards';
import { announcedWith, describeEngagement, type OfferEngagement } from './engagement/engagement';
import { OfferDiscounts } from './records/offerDiscounts';
import { OFFER_CONSTANTS, OfferError } from './records/offerError';
import { validateOfferData, validateOfferUpdates } from './records/offerValidation';

const { DEFAULTS, ERRORS } = OFFER_CONSTANTS;
/** Tickets that let somebody in; $0 is the time. */
const ADMITTING =
  `${OfferQuery.shown} && state != "${OfferState.TRANSFERRING}" && state != "${OfferState.TRANSFERRED}" && ` +
  '(endTime == null || endTime >= $0)';
const DISCOUNT_KINDS: readonly (OfferKind | null)[] = [null, OfferKind.DISCOUNT, OfferKind.PICKUP];

type Cards = Pick<PartyServices['cardRepository'], 'findByMasterId' | 'findOneActiveById'>;

export interface OfferOptions {
  ids?: readonly string[];
  cardId?: string | null;
  masterId?: string | null;
  category?: string | null;
  isActive?: boolean;
  isRedeemed?: boolean;
  expiresAfter?: Date;
  /** 50 unless given. */
  limit?: number;
  offset?: number;
}

const newestFirst = (offers: Results<Offer>): Results<Offer> => offers.sorted('createdAt', true);

function takesOffBag(offer: Offer, now: Date): boolean {
  const { kind, redemption, discount } = offer;
  const channels = redemption?.channels ?? [];
  return (
    discount !== null &&
    DISCOUNT_KINDS.includes(kind) &&
    (channels.length === 0 || channels.includes(RedemptionChannelType.ORVIK)) &&
    isSpendable(offer, now)
  );
}

const isOn = ({ startTime, endTime }: Offer, now: Date): boolean =>
  startTime !== null && endTime !== null && isWithinTime({ startTime, endTime }, now);

export class OfferRepositoryService extends OfferDiscounts {
  constructor(
    database: Database,
    eventEmitter: EventBus,
    private readonly cardRepository: Cards,
  ) {
    super(database, OfferModel, 'OfferRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.OFFER_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.OFFER_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.OFFER_DELETED;
  }

  protected override buildEventContext({ id, merchantId, cardId }: Offer): Values {
    return { offerId: id, merchantId: merchantId ?? '', cardId };
  }

  /** All that the card ever had, like the next two: for a look back. Screens show `findActiveOffersByCardId`. */
  findByCardId(cardId: string): Promise<Stored<Offer>[]> {
    return this.safeExecute(() => {
      this.validateId(cardId);
      return [...newestFirst(this.records(true).filtered('cardId == $0', cardId))];
    }, 'findByCardId');
  }

  findByMasterId(masterId: string): Promise<Stored<Offer>[]> {
    return this.findByMasterIds([masterId]);
  }

  findByMasterIds(masterIds: readonly string[]): Promise<Stored<Offer>[]> {
    return this.safeExecute(() => {
      for (const id of masterIds) this.validateId(id);
      return masterIds.length > 0 ? [...newestFirst(this.records(true).filtered('masterId IN $0', masterIds))] : [];
    }, 'findByMasterIds');
  }

  /** What the card shows. */
  findActiveOffersByCardId(cardId: string, kinds: readonly string[] = []): Promise<Stored<Offer>[]> {
    return this.safeExecute(() => {
      this.validateId(cardId);
      const offers = this.records().filtered(OfferQuery.shown, new Date()).filtered('cardId == $0', cardId);
      return [...newestFirst(kinds.length > 0 ? offers.filtered('kind IN $0', kinds) : offers)];
    }, 'findActiveOffersByCardId');
  }

  /** What may take something off the card's bag. */
  findValidDiscountOffers(cardId: string): Promise<Stored<Offer>[]> {
    return this.safeExecute(() => {
      this.validateId(cardId);
      const now = new Date();
      const offers = newestFirst(this.records().filtered('cardId == $0', cardId)).filter((offer) =>
        takesOffBag(offer, now),
      );
      for (const { discount } of offers) if (discount) OfferDiscountModel.setupStringifyObjectsWrappers(discount);
      return offers;
    }, 'findValidDiscountOffers');
  }

  /** Deleted ones are among them. */
  override async findWithOptions(options: OfferOptions = {}): Promise<Stored<Offer>[]> {
    const { ids = [], cardId, masterId, category, isActive, isRedeemed, expiresAfter } = options;
    const { offset = DEFAULTS.OFFSET, limit = DEFAULTS.LIMIT } = options;
    const conditions: ReadonlyArray<readonly [query: string, value: unknown]> = [
      ['cardId == $0', cardId],
      ['masterId == $0', masterId],
      ['kind == $0', category],
      ['state == $0', isActive === undefined ? undefined : isActive ? OfferState.ACTIVE : OfferState.CANCELLED],
      ['state == $0', isRedeemed === undefined ? undefined : isRedeemed ? OfferState.REDEEMED : OfferState.ACTIVE],
      ['id IN $0', ids.length > 0 ? ids : undefined],
      ['(endTime == null || endTime >= $0)', expiresAfter],
    ];
    try {
      const found = conditions
        .filter(([, value]) => value !== undefined && value !== null)
        .reduce((offers, [query, value]) => offers.filtered(query, value), this.records(true));
      return this.toArray(newestFirst(found)).slice(offset, offset + limit);
    } catch (cause) {
      throw new OfferError('Failed to query offers', ERRORS.NOT_FOUND, cause);
    }
  }

  findByIdWithDiscount(id: string): Promise<Stored<Offer> | null> {
    return this.findById(id);
  }

  /**
   * The tickets that a code at a door is about: those that may be checked in now, else those whose
   * event goes on. Without a card, the newest one of the first of the programs that the person holds.
   */
  findActiveTickets(
    masterIds: readonly string[],
    cardId?: string | null,
    cardMasterIds: readonly string[] = [],
    now = new Date(),
  ): Promise<Stored<Offer>[]> {
    return this.safeExecute(async () => {
      const card = cardId || (await this.findCardOf(cardMasterIds));
      const valid = this.records().filtered(ADMITTING, now).filtered('masterId IN $0', masterIds);
      const tickets = this.toArray(newestFirst(card ? valid.filtered('cardId == $0', card) : valid));
      const open = tickets.filter((ticket) => canCheckIn(ticket, now));
      return open.length > 0 ? open : tickets.filter((ticket) => isOn(ticket, now));
    }, 'findActiveTickets');
  }

  /**
   * The latest offers of which the person has to be told, of one card or, for "*", of any. What was
   * attempted before is passed over with all that came up with it, until there is a newer one among them.
   */
  nextEngage(
    cardId = '*',
    attempted: readonly string[] = [],
    interrupted: readonly string[] = [],
  ): Promise<OfferEngagement | undefined> {
    return this.safeExecute(async () => {
      const unannounced = this.records()
        .filtered(OfferQuery.unannounced, new Date(), interrupted)
        .sorted('when.issued', true);
      const wanted = cardId && cardId !== '*' ? unannounced.filtered('cardId == $0', cardId) : unannounced;
      const offers = this.toArray(wanted).filter((offer) => !offer.when?.redeemed || hasUsesLeft(offer));
      for (const id of new Set(offers.map((offer) => offer.cardId))) {
        if (!id) continue;
        const ofCard = offers.filter((offer) => offer.cardId === id);
        const next = await this.describeNext(id, ofCard, attempted);
        if (next) return next;
      }
      return undefined;
    }, 'nextEngage');
  }

  /** What people find on this card, or on any; what belongs to no card isn't among it. */
  findOnCards(which: 'open' | 'unseen', cardId?: string): Promise<Stored<Offer>[]> {
    return this.safeExecute(() => {
      const found = newestFirst(this.records().filtered(OfferQuery[which], new Date()));
      const ofCards = cardId ? found.filtered('cardId == $0', cardId) : found.filtered('cardId != null');
      return withinReach(this.realm, 'Offer', ofCards);
    }, 'findOnCards');
  }

  /** Newest first, in place. */
  sortOffersByCreatedAt<T extends Pick<Offer, 'createdAt'>>(offers: T[]): T[] {
    return offers.sort((one, other) => other.createdAt.getTime() - one.createdAt.getTime());
  }

  validateCategory(category: string): void {
    if (!category.trim()) throw new OfferError('Invalid category provided', ERRORS.INVALID_DATA);
  }

  /** Nobody is told of it; an earlier mark stays. */
  markOffersAsNotified(ids: readonly string[], notified = new Date()) {
    return this.change(ids, ({ when }) => (when?.notified ? {} : { when: { ...toPlainObject(when), notified } }));
  }

  /**
   * Changes each offer by what it is when it is written: another mark may have been made while the
   * caller waited. Whoever calls announces it.
   */
  change(ids: readonly string[], changesOf: (offer: Stored<Offer>) => Values): Promise<Stored<Offer>[]> {
    return this.safeExecute(
      () =>
        this.realm.write(() => {
          const offers = this.toArray(this.records().filtered('id IN $0', ids));
          return offers.map((offer) => OfferModel.mark(offer, changesOf(offer)));
        }),
      'change',
    );
  }

  protected override validateForUpdate(_id: string, changes: Values) {
    try {
      validateOfferUpdates(changes);
      return { isValid: true, errors: [], warnings: [] };
    } catch (cause) {
      const error = { field: 'offerUpdates', message: messageOf(cause), code: ERRORS.INVALID_DATA, value: changes };
      return { isValid: false, errors: [error], warnings: [] };
    }
  }

  protected override beforeCreate(data: Values, context: OperationContext) {
    validateOfferData(data);
    const { state = OfferState.PENDING, visible = true } = data;
    return super.beforeCreate({ ...data, state, visible }, context);
  }

  protected override async afterCreate(offer: Stored<Offer>): Promise<void> {
    const { id, cardId, name, brand, when } = offer;
    if (when?.received) return;
    await this.update(id, { when: { ...toPlainObject(when), received: new Date() } });
    this.emitEvent(Events.OFFER_RECEIVED, { id, cardId, name, brand });
  }

  private async findCardOf(cardMasterIds: readonly string[]): Promise<string | undefined> {
    for (const masterId of cardMasterIds) {
      const [card] = await this.cardRepository.findByMasterId(masterId);
      if (card) return card.id;
    }
    return undefined;
  }

  private async describeNext(
    cardId: string,
    ofCard: readonly Stored<Offer>[],
    attempted: readonly string[],
  ): Promise<OfferEngagement | undefined> {
    const card = await this.cardRepository.findOneActiveById(cardId);
    if (!card) {
      this.logger.warn(`nextEngage: card not active, skipping (cardId=${cardId})`);
      return undefined;
    }
    let [...left] = ofCard;
    while (left[0]) {
      const [first] = left;
      const announced = announcedWith(first, left);
      if (!attempted.includes(first.id)) {
        const master = this.realm.objectForPrimaryKey<CardMaster>(CardMasterModel.className, card.masterId);
        return describeEngagement(first, announced, cardId, master);
      }
      left = left.filter((offer) => !announced.includes(offer));
    }
    return undefined;
  }
}

export const createOfferRepositoryService = (eventEmitter: EventBus, cardRepository: Cards): OfferRepositoryService =>
  new OfferRepositoryService(DatabaseManager.getInstance(), eventEmitter, cardRepository);

declare module '@/core/services' {
  interface PartyServices {
    offerRepository: OfferRepositoryService;
  }
}
