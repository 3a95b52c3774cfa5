/**
 * Takes a bag to its order. A checkout begins with its preparation and ends once: the order is sent and
 * stands, the payment sheet has paid it, the server has refused it, or the person gives up.
 */

import { AppError, toAppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { COMMERCE, Service } from '@/core/errors/codes';
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { generateShortId } from '@/core/util/ids';
import { DND_ALL, lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import type { PaymentResult } from '@/payments/payment';
import type { PaymentService } from '@/payments/paymentService';
import type { PaymentSheet } from '@/payments/paymentSheet';
import { primaryMethodOf, type SelectedPayment } from '@/payments/request';
import { isPartial } from '@/settings/capabilities/paymentMethods';
import { Bag } from '../bag';
import { leftBy } from '../bag/ordered';
import type { BagItem, BagRecord } from '../bagRecord';
import type { OfferIntegrationService } from '../discounts/offerIntegrationService';
import { isPayment, noteLines, type OpenOrders, type OrderNote } from '../openOrders';
import { type OrderService, orderIdOf } from '../orderService';
import { fromBag, isTooLate, type Order } from '../orders';
import { closedUntil, openingWords } from '../service/presence';
import { CheckoutState, CheckoutType, RollbackReason } from '../vocabulary';
import type {
  CheckoutErrorEntry,
  CheckoutRequest,
  CheckoutResult,
  CheckoutSession,
  PreparedCheckout,
} from './checkout';
import { applyBagUpdates, ErrorHandler } from './errorHandler';
import { type MembershipSources, requireMembership } from './membership';
import { toPaymentRequest } from './paymentRequest';
import {
  buildCheckoutPayload,
  determineCheckoutType,
  type Places,
  systemError,
  validateCheckoutPrerequisites,
} from './preparation';
import { generateStateHash } from './stateHash';

const EMITTER = 'CheckoutOrchestrator';
const log = logger(EMITTER);

const PRIMER_DELAY_MS = 500;

interface Session extends CheckoutSession {
  bagData: BagRecord;
  state: CheckoutState;
  transactionId?: string;
  orderId?: string;
  paymentResult?: unknown;
  /** Nothing pops up over it, and nobody else tells the person what goes wrong. */
  isUndisturbed?: boolean;
  isOrdered: boolean;
  /** Whoever ends a checkout that is ending gets the same end. */
  ending?: Promise<CheckoutResult>;
}

export interface CheckoutSources extends MembershipSources {
  readonly eventEmitter: EventBus;
  readonly openOrders: OpenOrders;
  readonly orderService: Pick<OrderService, 'submitOrder' | 'submitOrderPay' | 'keepOrder'>;
  readonly offerIntegrationService: Pick<
    OfferIntegrationService,
    'reserveOffers' | 'attachOrderInfo' | 'spendFor' | 'rollbackOrder'
  >;
  readonly paymentSheet: Pick<PaymentSheet, 'payWith'>;
  readonly paymentService: Pick<PaymentService, 'getSupportedMethods'>;
  readonly placeService: Places;
}

/** The bags that are ordered. */
interface Bags {
  readonly findBag: (cardId: string, bagName: string) => Promise<Bag | null>;
  readonly hearOfBags: () => Promise<void>;
  /** `left` says how many stay of each line. */
  readonly clearBag: (cardId: string, bagName: string, left: (line: BagItem) => number) => Promise<unknown>;
}

export const newCheckoutId = (): string => `checkout_${generateShortId()}`;

export class CheckoutOrchestrator {
  private readonly sessions = new Map<string, Session>();
  private readonly primers = new Set<ReturnType<typeof setTimeout>>();
  private readonly errorHandler: ErrorHandler;

  constructor(
    private readonly sources: CheckoutSources,
    private readonly bags: Bags,
  ) {
    this.errorHandler = new ErrorHandler(sources.eventEmitter);
  }

  dispose(): void {
    for (const checkoutId of [...this.sessions.keys()]) this.forget(checkoutId);
    for (const timer of this.primers) clearTimeout(timer);
  }

  getCheckoutSession(checkoutId: string): CheckoutSession | undefined {
    return this.sessions.get(checkoutId);
  }

  async prepareCheckout(request: CheckoutRequest, checkoutId: string): Promise<PreparedCheckout> {
    const { bagData, cardId, mode, payments = [] } = request;
    await requireMembership(bagData, this.sources);
    const payload = await buildCheckoutPayload(request, this.sources.placeService);
    const decision = determineCheckoutType(bagData);
    // Those of a paid order the server uses up, together with the money.
    if (decision.skipPayment) await this.reserveOffers(request, payload.order);
    const prepared = { checkoutId, decision, payload };
    const bag = { bagData, stateHash: generateStateHash(bagData) };
    const session = { ...prepared, ...bag, request, initiatedAt: Date.now(), state: CheckoutState.INITIATED };
    this.sessions.set(checkoutId, { ...session, isOrdered: false });
    this.sources.openOrders.follow(checkoutId, (note) => this.complete(note));
    const paymentMethodType = primaryMethodOf(payments)?.type ?? 'none';
    const facts = { checkoutId, bagId: bagData.id, cardId, totalAmount: bagData.totalPrice, paymentMethodType, mode };
    this.publish(Events.CHECKOUT_INITIATED, facts);
    return prepared;
  }

  /** For whoever orders without a screen for it: nothing pops up over the checkout until it has ended. */
  async initiateCheckout(request: CheckoutRequest, checkoutId: string): Promise<PreparedCheckout> {
    validateCheckoutPrerequisites(new Bag(request.bagData));
    await this.requireSupported(request.payments);
    const prepared = await this.prepareCheckout(request, checkoutId);
    this.require(checkoutId).isUndisturbed = true;
    store.dispatch(lock(DND_ALL));
    return prepared;
  }

  /** Vouchers and balances need nothing of the phone. */
  private async requireSupported(payments: readonly SelectedPayment[] = []): Promise<void> {
    const types = payments.map(({ method }) => method.type).filter((type) => !isPartial(type));
    const supported = types.length > 0 ? await this.sources.paymentService.getSupportedMethods(types) : [];
    const missing = types.find((type) => !supported.includes(type));
    if (missing) throw systemError(`Payment method ${missing} is not supported`);
  }

  /** Sends the order, and pays it with what is given, or was when the checkout began. */
  executeCheckout(checkoutId: string, payments?: readonly SelectedPayment[]): Promise<CheckoutResult> {
    const session = this.require(checkoutId);
    session.ending ??= this.execute(session, payments ?? session.request.payments ?? []).finally(() =>
      this.end(checkoutId),
    );
    return session.ending;
  }

  /** The order is paid: whatever has become of the checkout meanwhile, the bag must be empty now. */
  async finalizeCheckout(checkoutId: string, paymentResult?: unknown): Promise<CheckoutResult> {
    const session = this.sessions.get(checkoutId);
    if (!session) {
      log.info('A checkout that was paid has ended already', { checkoutId });
      const nothing = { totalAmount: 0, discountAmount: 0, taxAmount: 0, finalAmount: 0 };
      return { success: true, checkoutId, ...nothing, paymentResult, errors: [] };
    }
    const { openOrders } = this.sources;
    const sent = openOrders.findByCheckout(checkoutId);
    const complete = () => (sent ? openOrders.accept(sent.orderId) : this.complete(this.noteOf(session)));
    session.ending ??= complete()
      .then(() => {
        session.paymentResult = paymentResult;
        return this.resultOf(session);
      })
      .finally(() => this.end(checkoutId));
    return session.ending;
  }

  cancelCheckout(checkoutId: string, reason: string): void {
    const { ending, payload } = this.require(checkoutId);
    if (ending) throw new AppError({ code: COMMERCE.BAG_LOCKED, message: 'The order is on its way' });
    this.end(checkoutId);
    this.releaseOffers(payload.order.id, RollbackReason.USER_CANCELLED);
    this.publish(Events.CHECKOUT_CANCELLED, { checkoutId, reason });
  }

  /**
   * What follows an accepted order, also one of which the phone hears only after a restart. Nothing in here
   * may fail: the order stands, and who is told otherwise orders again.
   */
  async complete(note: OrderNote): Promise<void> {
    const { cardId, bagName, checkoutId = '' } = note;
    const session = this.sessions.get(checkoutId);
    if (session?.isOrdered) return;
    if (session) session.isOrdered = true;
    const findBag = async () => (cardId && bagName ? (await this.bags.findBag(cardId, bagName))?.toJSON() : undefined);
    const bag = session?.bagData ?? (await findBag());
    // An empty one was emptied for this very order, just before the app was killed.
    if (note.offerIds && bag && bag.items.length > 0) await this.keep(note, bag, session);
    for (const offerId of note.offerIds ?? []) await this.spendOffer(offerId, note);
    if (!cardId || !bagName) return;
    const { totalTax = 0, currency } = bag ?? {};
    // Another phone may have put more into the bag, or have heard of the order first and filled it anew.
    const leftSince = ({ quantity, modifiedAt = '' }: BagItem) => (modifiedAt <= note.sentAt ? 0 : quantity);
    const left = note.items ? leftBy(note.items) : leftSince;
    // What is paid for the server takes out. All else this phone does, and would take what another has just added, too.
    if (!isPayment(note)) await this.bags.hearOfBags();
    await this.tolerate('The bag of an order stays full', () => this.bags.clearBag(cardId, bagName, left));
    const orderId = session?.orderId ?? note.orderId;
    const finalAmount = note.total;
    const duration = Date.now() - (session?.initiatedAt ?? Date.parse(note.sentAt));
    const facts = { checkoutId, orderId, cardId, bagName, success: true, finalAmount, duration };
    this.publish(Events.CHECKOUT_COMPLETED, facts);
    const told = { id: bagName, name: bagName, currency, totalTax, totalPrice: finalAmount };
    this.publish(Events.BAG_CHECKOUT, { cardId, bag: told, orderId });
  }

  private async execute(session: Session, payments: readonly SelectedPayment[]): Promise<CheckoutResult> {
    const { openOrders } = this.sources;
    const note = this.noteOf(session);
    session.transactionId = `txn_${generateShortId()}`;
    try {
      this.validate(session);
      // Nobody can leave a checkout that has no sheet.
      const patience = session.isUndisturbed ? undefined : { patienceMs: Number.POSITIVE_INFINITY };
      if (session.decision.skipPayment) await openOrders.submit(note, () => this.send(session), patience);
      else session.paymentResult = await this.pay(session, payments);
    } catch (cause) {
      // As long as nobody knows what became of the order, its offers stay held for it.
      if (!openOrders.find(note.orderId)) this.releaseOffers(note.orderId);
      return this.fail(session, cause, payments);
    }
    session.state = CheckoutState.COMPLETED;
    this.offerNotifications();
    return this.resultOf(session, { payments });
  }

  /** By the same road as from the payment sheet: what becomes of it a restart finds out, too. */
  private async pay(session: Session, payments: readonly SelectedPayment[]): Promise<PaymentResult> {
    if (payments.length === 0) throw systemError('Payment method required for paid checkout');
    session.state = CheckoutState.PROCESSING_PAYMENT;
    const outcome = await this.sources.paymentSheet.payWith(payments, toPaymentRequest(session, session.request));
    if (!outcome.result)
      throw new AppError({ code: Service.PAYMENT.PAYMENT_CANCELED, message: 'Authentication cancelled by user' });
    const { error, transactionStatus, transactionId } = outcome.result;
    if (outcome.status === 'failed') {
      const { code = Service.PAYMENT.PAYMENT_FAILED, message = 'Unknown payment error', details } = error ?? {};
      throw new AppError({ code, message: `Payment failed: ${message}`, details });
    }
    const { totalPrice: amount, currency } = session.bagData;
    const facts = { checkoutId: session.checkoutId, transactionId, amount, currency: currency.code };
    const event = transactionStatus === 'authorized' ? Events.PAYMENT_AUTHORIZED : Events.PAYMENT_CAPTURED;
    this.publish(event, { source: EventSource.SYSTEM, ...facts });
    return outcome.result;
  }

  private async reserveOffers(request: CheckoutRequest, { id, masterId }: Order): Promise<void> {
    const { offerIntegrationService } = this.sources;
    const used = request.bagData.discountsApplied.filter(({ offerId }) => offerId);
    const discounts = used.map(({ amount, ...discount }) => ({ ...discount, calculatedAmount: amount }));
    for (const { reservationId } of await offerIntegrationService.reserveOffers(discounts, request))
      offerIntegrationService.attachOrderInfo(reservationId, id, masterId);
  }

  /** The server has refused an order, perhaps one of which the phone hears only after a restart. */
  learnFromRefusal({ orderId }: OrderNote, cause: unknown): void {
    this.releaseOffers(orderId);
    if (!(cause instanceof AppError)) return;
    const { systemActions } = this.errorHandler.handleError({ error: cause, bagData: { items: [] } });
    this.errorHandler.executeSystemActions({ syncCache: systemActions?.syncCache });
  }

  private releaseOffers(orderId: string, reason: RollbackReason = RollbackReason.PAYMENT_FAILED): void {
    void this.sources.offerIntegrationService.rollbackOrder(orderId, reason);
  }

  private async send(session: Session): Promise<void> {
    const { orderService } = this.sources;
    const { payload, decision } = session;
    const isFree = decision.type === CheckoutType.FREE;
    session.orderId = orderIdOf(
      await (isFree ? orderService.submitOrder(payload) : orderService.submitOrderPay(payload)),
    );
  }

  private validate(session: Session): void {
    session.state = CheckoutState.VALIDATING;
    const { checkoutId, bagData } = session;
    if (isTooLate(bagData)) {
      const expiredAt = bagData.fulfillment?.scheduled?.minTime;
      this.publish(Events.FULFILLMENT_EXPIRED, { checkoutId, expiredAt });
      const message = 'Fulfillment time window has expired. Please select a new time.';
      throw new AppError({ code: COMMERCE.FULFILLMENT_EXPIRED, message });
    }
  }

  /** Refusals that the person can mend are a result; the others are thrown. */
  private async fail(session: Session, cause: unknown, payments: readonly SelectedPayment[]): Promise<CheckoutResult> {
    const { checkoutId, state: stage } = session;
    const message = messageOr(cause);
    const error = toAppError(cause);
    if (this.errorHandler.isBusinessError(error)) {
      const refusal = { error, bagData: session.bagData, openingHoursMessage: await this.findOpening(session) };
      const outcome = this.errorHandler.handleError(refusal);
      const { bagUpdates, systemActions, userMessage } = outcome;
      if (bagUpdates) session.bagData = applyBagUpdates(session.bagData, bagUpdates);
      // Screens say so themselves.
      if (session.isUndisturbed) {
        this.errorHandler.executeSystemActions({ networkAction: systemActions?.networkAction });
      }
      const facts = { checkoutId, errorCode: error.code, errorMessage: message, stage, handled: true };
      this.publish(Events.CHECKOUT_BUSINESS_ERROR, facts);
      if (!outcome.shouldThrow) {
        const { code, details } = error;
        const entry = { timestamp: new Date().toISOString(), stage, message, code, details };
        return this.resultOf(session, { payments, errors: [entry], userMessage });
      }
    }
    session.state = CheckoutState.FAILED;
    this.publish(Events.CHECKOUT_FAILED, { checkoutId, error: message, stage: session.state });
    throw cause instanceof AppError ? cause : systemError(`Checkout execution failed: ${message}`, cause);
  }

  /** For an order that comes when nobody is there to hand it out. */
  private async findOpening({ bagData: { fulfillment } }: Session): Promise<string | undefined> {
    const { type, destination, scheduled } = fulfillment ?? {};
    const placeId = destination?.id ?? destination?.placeId;
    const place = placeId ? await this.sources.placeService.getPlaceById(placeId).catch(() => null) : null;
    const at = scheduled?.minTime ? new Date(scheduled.minTime) : undefined;
    return place && type ? openingWords(closedUntil(place, type, at)) : undefined;
  }

  private noteOf({ checkoutId, payload, decision, request }: CheckoutSession): OrderNote {
    const { order } = payload;
    const { bagData, cardId, userId } = request;
    const offers = bagData.discountsApplied.map(({ offerId }) => offerId).filter(Boolean);
    return {
      orderId: order.id,
      masterId: order.masterId,
      personId: userId,
      payerId: payload.personId,
      cardId,
      bagName: bagData.name,
      checkoutId,
      items: noteLines(bagData.items),
      total: order.totalPrice,
      currency: order.currency,
      sentAt: new Date().toISOString(),
      // With a payment the server uses them up, together with the money.
      ...(decision.skipPayment && { offerIds: offers }),
    };
  }

  /** Paid orders the server writes itself. */
  private async keep(note: OrderNote, bag: BagRecord, session: CheckoutSession | undefined): Promise<void> {
    const { cardId = '', personId } = note;
    const known = session?.payload.order ?? fromBag({ bag, cardId, personId, guest: bag.guest });
    const order = { ...known, id: session?.orderId ?? note.orderId };
    await this.tolerate('An order is missing on its card', () => this.sources.orderService.keepOrder(cardId, order));
    const fulfillmentMethod = bag.fulfillment?.type ?? 'none';
    const facts = { orderId: order.id, cardId, userId: personId, totalPrice: note.total, itemCount: bag.items.length };
    const { checkoutId } = note;
    this.publish(Events.ORDER_CREATED, { ...facts, paymentMethod: 'none', fulfillmentMethod, checkoutId });
  }

  /** Taken off the note at once: killed in between, the phone uses up the others only. */
  private async spendOffer(offerId: string, { orderId, personId }: OrderNote): Promise<void> {
    const { offerIntegrationService, openOrders } = this.sources;
    const left = openOrders.find(orderId)?.offerIds?.filter((id) => id !== offerId);
    if (left) openOrders.amend(orderId, { offerIds: left });
    await this.tolerate('An offer of an order stays usable', () =>
      offerIntegrationService.spendFor(orderId, offerId, personId),
    );
  }

  private async tolerate(failure: string, step: () => Promise<unknown>): Promise<void> {
    try {
      await step();
    } catch (cause) {
      log.warn(failure, {}, cause);
    }
  }

  private resultOf(
    { checkoutId, orderId, transactionId, payload, bagData, paymentResult }: Session,
    { payments = [], errors = [], userMessage }: ResultFacts = {},
  ): CheckoutResult {
    const { subtotalPrice, totalDiscounts, totalTax, totalPrice, fulfillment } = bagData;
    return {
      success: errors.length === 0,
      checkoutId,
      transactionId,
      ...(errors.length === 0 && transactionId && { orderId: orderId ?? payload.order.id }),
      totalAmount: subtotalPrice,
      discountAmount: totalDiscounts,
      taxAmount: totalTax,
      finalAmount: totalPrice,
      paymentMethod: primaryMethodOf(payments),
      fulfillmentMethod: fulfillment,
      paymentResult,
      errors,
      userMessage,
    };
  }

  /** Whoever has ordered wants to know when it is ready. */
  private offerNotifications(): void {
    const timer = setTimeout(() => {
      this.primers.delete(timer);
      const engageId = `primer_notifications_checkout_${Date.now()}`;
      const primer = { type: 'primer', permission: 'notifications', variant: 'checkout', action: 'primer' };
      this.publish(Events.ENGAGEMENT_READY, { engageId, ...primer, object: 'notification', props: {} });
    }, PRIMER_DELAY_MS);
    this.primers.add(timer);
  }

  /** Whatever has waited for the end of it may come up. */
  private end(checkoutId: string): void {
    this.forget(checkoutId);
    this.publish(Events.DND_RELEASED, { dndContext: DND_ALL });
  }

  private forget(checkoutId: string): void {
    if (this.sessions.get(checkoutId)?.isUndisturbed) store.dispatch(release(DND_ALL));
    this.sessions.delete(checkoutId);
    this.sources.openOrders.unfollow(checkoutId);
  }

  private require(checkoutId: string): Session {
    const session = this.sessions.get(checkoutId);
    if (session) return session;
    throw new AppError({ code: COMMERCE.BAG_NOT_FOUND, message: 'Checkout session not found' });
  }

  private publish(event: string, data: object): void {
    this.sources.eventEmitter.emit<string>(event, data, EMITTER);
  }
}

interface ResultFacts extends Pick<CheckoutResult, 'userMessage'> {
  readonly payments?: readonly SelectedPayment[];
  readonly errors?: readonly CheckoutErrorEntry[];
}
