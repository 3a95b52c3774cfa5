/**
 * The offers that orders use up: held while an order is prepared and on its way, used up once it stands, free again
 * when nothing came of it. What became of an order its note knows (`openOrders.ts`); here stands what that means for
 * each offer. Holding one changes nothing about it.
 */

import { AppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { OFFER } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { isOver } from '@/core/time/period';
import { generateId } from '@/core/util/ids';
import { getText, isObject, objectsIn, type PlainObject, parseJson } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import type { Offer } from '@/data/records/offers/offer';
import type { OfferService } from '@/offers/offerService';
import type { KeyValueStore } from '@/platform/keyValue/types';
import type { BagRecord } from '../bagRecord';
import type { OpenOrders } from '../openOrders';
import type { PolicyEngine } from '../policyEngine';
import { type QualificationRequest, qualifyOffersFor } from '../reservations/qualification';
import { OfferReservationState, type RollbackReason } from '../vocabulary';
import type { QualifiedDiscount } from './discountRules';

const EMITTER = 'OfferIntegrationService';
const log = logger(EMITTER);

const RESERVATION_TIMEOUT_MS = 300_000;
const MAX_RESERVATION_AGE_MS = 86_400_000;
const KEY = 'active-reservations';
/** Of each offer; the oldest go. */
const MOST_ROLLBACKS = 20;

/** Times are ISO texts. */
type OfferReservation = {
  readonly reservationId: string;
  readonly offerId: string;
  readonly offerMasterId: string;
  readonly bagId?: string;
  readonly cardId: string;
  readonly userId?: string;
  readonly state: OfferReservationState;
  readonly reservedAt: string;
  readonly expiresAt: string;
  readonly processedAt?: string;
  readonly rolledBackAt?: string;
  readonly errors?: readonly { readonly timestamp: string; readonly message: string; readonly code: string }[];
  /** Of the order that uses it up. */
  readonly orderId?: string;
  readonly masterId?: string;
  /** What it has taken off. */
  readonly discountApplied: number;
};

interface ReservationContext {
  readonly bagData: Pick<BagRecord, 'id'>;
  readonly cardId: string;
  readonly userId?: string;
}

type Reservable = Pick<QualifiedDiscount, 'offerId'> &
  Partial<Pick<QualifiedDiscount, 'offerMasterId' | 'save' | 'calculatedAmount'>>;

interface Failure {
  readonly offerId: string;
  readonly reservationId: string;
  readonly error: string;
  readonly code: string;
}

interface ProcessingResult {
  readonly success: boolean;
  readonly processedOffers: readonly { offerId: string; reservationId: string; discountApplied: number }[];
  readonly failedOffers: readonly Failure[];
  readonly totalBenefit: number;
}

interface Sources {
  readonly eventEmitter: EventBus;
  readonly offerService: Pick<OfferService, 'getOffer' | 'updateOffer' | 'redeemOffer'>;
  readonly openOrders: Pick<OpenOrders, 'find' | 'settleAll'>;
  readonly policyEngine: PolicyEngine;
  readonly personService: { getPerson(): { readonly id: string } | null };
}

type RedemptionOptions = NonNullable<Parameters<OfferService['redeemOffer']>[2]>;

const isReservation = (entry: PlainObject): entry is OfferReservation => getText(entry, 'reservationId') !== undefined;
const now = (): string => new Date().toISOString();

export class OfferIntegrationService {
  private readonly releases: ReadonlyArray<() => void>;

  constructor(
    private readonly sources: Sources,
    private readonly store: KeyValueStore,
  ) {
    this.releases = [Events.NETWORK_ONLINE, Events.APP_FOREGROUNDED].map((event) =>
      sources.eventEmitter.on<string>(event, () => void this.houseKeep()),
    );
  }

  dispose(): void {
    for (const release of this.releases) release();
  }

  // --- reservations

  getActiveReservations(bagId: string): OfferReservation[] {
    return this.read().filter(({ state, ...held }) => held.bagId === bagId && state === OfferReservationState.RESERVED);
  }

  async reserveOffers(
    discounts: readonly Reservable[],
    { bagData, cardId, userId }: ReservationContext,
  ): Promise<OfferReservation[]> {
    try {
      await this.houseKeep();
      const reservedAt = now();
      const expiresAt = new Date(Date.now() + RESERVATION_TIMEOUT_MS).toISOString();
      const made = discounts.map(({ offerId, offerMasterId = '', save, calculatedAmount = 0 }) => ({
        ...{ reservationId: generateId(), offerId, offerMasterId, bagId: bagData.id, cardId, userId },
        ...{ state: OfferReservationState.RESERVED, reservedAt, expiresAt, discountApplied: save || calculatedAmount },
      }));
      this.write([...this.read(), ...made]);
      for (const { reservationId, offerId } of made) {
        this.tell(Events.OFFER_RESERVED, { reservationId, offerId, cardId, expiresAt });
      }
      return made;
    } catch (cause) {
      throw new AppError({ code: OFFER.OFFER_RESERVE_FAILED, message: messageOr(cause), cause });
    }
  }

  /** From then on the order decides, not the clock. */
  attachOrderInfo(reservationId: string, orderId: string, masterId: string): boolean {
    return this.change(reservationId, { orderId, masterId });
  }

  /** Without using the offer up, for whoever has done that. */
  confirmReservation(reservationId: string): void {
    const state = this.find(reservationId)?.state;
    if (state === OfferReservationState.RESERVED) this.settle(reservationId);
    else log.warn(state ? 'reservation.already_processed' : 'reservation.not_found', { reservationId, state });
  }

  /** Uses the offers up. One that fails keeps none of the others from it. */
  async processReservedOffers(reservationIds: readonly string[]): Promise<ProcessingResult> {
    const failedOffers: Failure[] = [];
    const processed: OfferReservation[] = [];
    for (const reservationId of reservationIds) {
      const held = this.find(reservationId);
      const refusal = this.refusalOf(held) ?? (held && (await this.spend(held)));
      if (refusal) failedOffers.push({ offerId: held?.offerId ?? 'unknown', reservationId, ...refusal });
      else if (held) processed.push(held);
    }
    return {
      success: failedOffers.length === 0,
      processedOffers: processed.map(({ offerId, reservationId, discountApplied }) => ({
        ...{ offerId, reservationId, discountApplied },
      })),
      failedOffers,
      totalBenefit: processed.reduce((sum, { discountApplied }) => sum + discountApplied, 0),
    };
  }

  /** An order stands: its offer is used up, also one that was ordered with before reservations were kept. */
  async spendFor(orderId: string, offerId: string, userId: string): Promise<void> {
    const held = this.ofOrder(orderId).find((one) => one.offerId === offerId);
    if (held?.state === OfferReservationState.CONFIRMED) return;
    await this.spend(held ?? { reservationId: '', offerId, cardId: '', userId, discountApplied: 0 });
  }

  /** Nothing came of the order. */
  rollbackOrder(orderId: string, reason: RollbackReason) {
    const held = this.ofOrder(orderId).filter(({ state }) => state === OfferReservationState.RESERVED);
    return this.rollbackMultipleReservations(
      held.map(({ reservationId }) => reservationId),
      reason,
    );
  }

  async rollbackReservation(reservationId: string, reason: RollbackReason): Promise<void> {
    const held = this.find(reservationId);
    if (!held || held.state === OfferReservationState.CANCELLED) return;
    const { offerId, cardId } = held;
    const timestamp = now();
    const error = { timestamp, message: `Reservation rolled back: ${reason}`, code: 'ROLLBACK' };
    const state = OfferReservationState.CANCELLED;
    this.change(reservationId, { state, rolledBackAt: timestamp, errors: [...(held.errors ?? []), error] });
    const originalState = await this.noteRollback(held, reason, timestamp);
    this.tell(Events.OFFER_ROLLBACK, { reservationId, offerId, cardId, reason, originalState, timestamp });
  }

  async rollbackMultipleReservations(reservationIds: readonly string[], reason: RollbackReason) {
    const successful: string[] = [];
    const failed: string[] = [];
    for (const id of reservationIds) {
      try {
        await this.rollbackReservation(id, reason);
        successful.push(id);
      } catch (cause) {
        log.warn('rollback.failed', { reservationId: id }, cause);
        failed.push(id);
      }
    }
    return { successful, failed };
  }

  /** Asks what became of the orders, and lets go of what nobody wants any more. */
  async pollPaymentStatus(): Promise<void> {
    await this.sources.openOrders.settleAll();
    await this.houseKeep();
  }

  // --- offers

  /**
   * For orders that others put together, with offers by the shop's channels, places and times. The person's own bags take
   * what `mergePolicyAndMemberOffers` finds.
   */
  async qualifyOffers(request: QualificationRequest, offers: readonly Offer[]): Promise<QualifiedDiscount[]> {
    try {
      const { cardId, merchantId, location } = request;
      const qualified = qualifyOffersFor(request, offers, this.sources.policyEngine);
      const totalPotentialSaving = qualified.reduce((sum, { save }) => sum + save, 0);
      const news = { cardId, qualifiedCount: qualified.length, totalPotentialSaving, merchantId, location };
      this.tell(Events.OFFER_QUALIFIED, news);
      return qualified;
    } catch (cause) {
      throw new AppError({ code: OFFER.OFFER_QUALIFY_FAILED, message: messageOr(cause), cause });
    }
  }

  /** Uses an offer up by a code or a tag of the shop. */
  async processMultiChannelRedemption(
    offerId: string,
    personId: string,
    channel: NonNullable<RedemptionOptions['channel']>,
    options: Omit<RedemptionOptions, 'channel'> = {},
  ): ReturnType<OfferService['redeemOffer']> {
    const { authorizationData, items, through } = options;
    try {
      const result = await this.sources.offerService.redeemOffer(offerId, personId, { ...options, channel });
      const redeemedAt = result.redeemedAt.toISOString();
      const news = { offerId, personId, channel, redeemedAt, authorizationData, items, through };
      this.tell(Events.OFFER_MULTICHANNEL_REDEEM, news);
      return result;
    } catch (cause) {
      const news = { offerId, personId, channel, error: messageOr(cause), timestamp: now() };
      this.tell(Events.OFFER_MULTICHANNEL_REDEEM_FAILED, news);
      throw cause;
    }
  }

  // --- inside

  private refusalOf(held: OfferReservation | undefined): Pick<Failure, 'error' | 'code'> | undefined {
    if (!held) return { error: 'Reservation not found', code: 'RESERVATION_NOT_FOUND' };
    if (held.state !== OfferReservationState.RESERVED)
      return { error: `Invalid reservation state: ${held.state}`, code: 'INVALID_RESERVATION_STATE' };
    return this.isOver(held) ? { error: 'Reservation expired', code: 'RESERVATION_EXPIRED' } : undefined;
  }

  /** Why it is still there, if it is. */
  private async spend(
    held: Pick<OfferReservation, 'reservationId' | 'offerId' | 'cardId' | 'userId' | 'discountApplied'>,
  ): Promise<Pick<Failure, 'error' | 'code'> | undefined> {
    const { reservationId, offerId, cardId, discountApplied } = held;
    const userId = held.userId || cardId;
    const facts = { reservationId: reservationId || undefined, offerId, userId };
    try {
      const { redeemedAt } = await this.sources.offerService.redeemOffer(offerId, userId);
      this.settle(reservationId);
      this.tell(Events.OFFER_PROCESSED, { ...facts, discountApplied, redeemedAt, success: true });
      return undefined;
    } catch (cause) {
      log.warn('An offer of an order stays usable', { offerId }, cause);
      const failure = { error: messageOr(cause), code: 'PROCESSING_FAILED' };
      const errors = [{ timestamp: now(), message: failure.error, code: failure.code }];
      this.change(reservationId, { state: OfferReservationState.CANCELLED, errors });
      this.tell(Events.OFFER_ROLLBACK, { ...facts, error: failure.error, reason: 'redemption_failed' });
      return failure;
    }
  }

  private settle(reservationId: string): void {
    this.change(reservationId, { state: OfferReservationState.CONFIRMED, processedAt: now() });
  }

  /** The offer remembers for which orders it was held. */
  private async noteRollback(held: OfferReservation, reason: RollbackReason, rolledBackAt: string) {
    const { reservationId, offerId, cardId, bagId, reservedAt, expiresAt, state } = held;
    try {
      const { getOffer, updateOffer } = this.sources.offerService;
      const offer = await getOffer.call(this.sources.offerService, offerId);
      if (!offer) return undefined;
      const [redemption, when] = [toPlainObject(offer.redemption), toPlainObject(offer.when)];
      const originalState = { state: offer.state ?? 'pending', redemption, when, modifiedAt: offer.modifiedAt };
      const reservation = { reservedAt, expiresAt, state };
      const entry = { reservationId, offerId, cardId, bagId, reason, rolledBackAt, originalState, reservation };
      const localStates = isObject(offer.localStates) ? offer.localStates : {};
      const rollbackHistory = [...objectsIn(localStates.rollbackHistory), entry].slice(-MOST_ROLLBACKS);
      await updateOffer.call(this.sources.offerService, offerId, { localStates: { ...localStates, rollbackHistory } });
      return originalState;
    } catch (cause) {
      log.warn('rollback_history.store.failed', { offerId }, cause);
      return undefined;
    }
  }

  /** Those that were never ordered with go after their time, what has had its end after a day. */
  private async houseKeep(): Promise<void> {
    const oldest = Date.now() - MAX_RESERVATION_AGE_MS;
    const held = this.read();
    const isKept = ({ state, reservedAt }: OfferReservation) =>
      state === OfferReservationState.RESERVED || Date.parse(reservedAt) > oldest;
    if (!held.every(isKept)) this.write(held.filter(isKept));
    const over = held.filter((one) => one.state === OfferReservationState.RESERVED && this.isOver(one));
    await this.rollbackMultipleReservations(
      over.map(({ reservationId }) => reservationId),
      'timeout',
    );
  }

  private isOver({ expiresAt, orderId }: OfferReservation): boolean {
    return isOver(expiresAt) && !(orderId && this.sources.openOrders.find(orderId));
  }

  private find(id: string): OfferReservation | undefined {
    return this.read().find(({ reservationId }) => reservationId === id);
  }

  private ofOrder(id: string): OfferReservation[] {
    return this.read().filter(({ orderId }) => orderId === id);
  }

  private change(id: string, changes: Partial<OfferReservation>): boolean {
    const held = this.read();
    if (!held.some(({ reservationId }) => reservationId === id)) return false;
    this.write(held.map((one) => (one.reservationId === id ? { ...one, ...changes } : one)));
    return true;
  }

  private read(): OfferReservation[] {
    return objectsIn(parseJson(this.store.getString(KEY))).filter(isReservation);
  }

  /** Not for somebody who has signed out: the next person would find it. */
  private write(reservations: readonly OfferReservation[]): void {
    if (this.sources.personService.getPerson()) this.store.set(KEY, JSON.stringify(reservations));
  }

  private tell(event: string, facts: PlainObject): void {
    this.sources.eventEmitter.emit<string>(event, facts, EMITTER);
  }
}

declare module '@/core/services' {
  interface PartyServices {
    offerIntegrationService: OfferIntegrationService;
  }
}
