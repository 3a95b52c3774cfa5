/**
 * Takes a bag to its order. A checkout begins with its preparation and ends once: the order is sent and
 * stands, the payment sheet has paid it, the server has refused it, or the person gives up.
 */
import { AppError, toAppError } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { COMMERCE, SYSTEM } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { generateShortId } from '@/core/util/ids';
import type { Place } from '@/data/records/places/place';
import type { Bag } from '../bag';
import type { BagRecord, Destination } from '../bagRecord';
import type {
  CheckoutDecision,
  CheckoutErrorEntry,
  CheckoutRequest,
  CheckoutResult,
  PreparedCheckout,
} from '../checkout';
import type { OfferIntegrationService } from '../offerIntegrationService';
import type { OpenOrders, OrderNote } from '../openOrders';
import { type OrderService, orderIdOf } from '../orderService';
import { fromBag, type Order, toCheckoutPayload } from '../orders';
import { CheckoutState, CheckoutType, RollbackReason, THROUGH_ORVIK } from '../vocabulary';
import { consequenceOf } from './refusals';
import { resolveStaffAttribution } from './staff';

const EMITTER = 'CheckoutOrchestrator';
const log = logger(EMITTER);

const PRIMER_DELAY_MS = 500;
const GUEST = 'guest';

interface CheckoutSession extends PreparedCheckout {
  readonly request: CheckoutRequest;
  readonly startedAt: number;
  state: CheckoutState;
  /** As the server calls the order. */
  orderId?: string;
  isOrdered: boolean;
  /** Whoever ends a checkout that is ending gets the same end. */
  ending?: Promise<CheckoutResult>;
}

export interface CheckoutSources {
  readonly eventEmitter: EventBus;
  readonly openOrders: OpenOrders;
  readonly orderService: Pick<OrderService, 'submitOrder' | 'submitOrderPay' | 'keepOrder'>;
  readonly offerIntegrationService: Pick<
    OfferIntegrationService,
    'reserveOffers' | 'attachOrderInfo' | 'spendFor' | 'rollbackOrder'
  >;
  readonly placeService: { getPlaceById(id: string): Promise<Place | null> };
}

/** The bags that are ordered. */
interface Bags {
  readonly findBag: (cardId: string, bagName: string) => Promise<Bag | null>;
  readonly clearBag: (cardId: string, bagName: string) => Promise<unknown>;
}

function determineCheckoutType({ policy, totalPrice }: Pick<BagRecord, 'policy' | 'totalPrice'>): CheckoutDecision {
  const paymentsEnabled = policy?.payments?.enabled !== false;
  const withPayments = totalPrice === 0 ? CheckoutType.ZERO_TOTAL : CheckoutType.PAID;
  const type = paymentsEnabled ? withPayments : CheckoutType.FREE;
  return { type, skipPayment: type !== CheckoutType.PAID, totalPrice, paymentsEnabled };
}

const systemError = (message: string, cause?: unknown): AppError =>
  new AppError({ code: SYSTEM.SYSTEM_ORDER_ERROR, message, cause });

export const newCheckoutId = (): string => `checkout_${generateShortId()}`;

export class CheckoutOrchestrator {
  private readonly sessions = new Map<string, CheckoutSession>();
  private readonly primers = new Set<ReturnType<typeof setTimeout>>();

  constructor(
    private readonly sources: CheckoutSources,
    private readonly bags: Bags,
  ) {}

  dispose(): void {
    this.sessions.clear();
    for (const timer of this.primers) clearTimeout(timer);
  }

  async prepareCheckout(request: CheckoutRequest, checkoutId: string): Promise<PreparedCheckout> {
    const { bagData: bag, cardId, userId, guest = false, type, through } = request;
    if (!bag.masterId) throw systemError('The bag belongs to no program');
    const personId = guest ? GUEST : userId;
    const order = await this.withPlace(fromBag({ bag, cardId, personId, guest }));
    const staff = guest ? await resolveStaffAttribution(cardId) : undefined;
    const payload = toCheckoutPayload({
      order,
      type,
      cardId: guest ? undefined : cardId,
      through: { type: THROUGH_ORVIK, ...through, ...staff },
      guest,
      capture: true,
    });
    const prepared = { checkoutId, decision: determineCheckoutType(bag), payload };
    // Those of a paid order the server uses up, together with the money.
    if (prepared.decision.skipPayment) await this.reserveOffers(request, payload.order);
    const session = { ...prepared, request, startedAt: Date.now(), state: CheckoutState.INITIATED, isOrdered: false };
    this.sessions.set(checkoutId, session);
    this.sources.openOrders.follow(checkoutId, (note) => this.complete(note));
    return prepared;
  }

  /** Sends an order that costs nothing. Nobody pays here: that is for the payment sheet. */
  executeCheckout(checkoutId: string): Promise<CheckoutResult> {
    const session = this.require(checkoutId);
    session.ending ??= this.execute(session).finally(() => {
      this.forget(checkoutId);
      this.publish(Events.DND_RELEASED, { dndContext: '*' });
    });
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
      .then(() => this.resultOf(session, { paymentResult }))
      .finally(() => this.forget(checkoutId));
    return session.ending;
  }

  cancelCheckout(checkoutId: string, reason: string): void {
    const { ending, payload } = this.require(checkoutId);
    if (ending) throw new AppError({ code: COMMERCE.BAG_LOCKED, message: 'The order is on its way' });
    this.forget(checkoutId);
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
    const bag = session?.request.bagData ?? (await findBag());
    // An empty one was emptied for this very order, just before the app was killed.
    if (note.offerIds && bag && bag.items.length > 0) await this.keep(note, bag, session);
    for (const offerId of note.offerIds ?? []) await this.spendOffer(offerId, note);
    if (!cardId || !bagName) return;
    const { totalTax = 0, currency } = bag ?? {};
    await this.tolerate('The bag of an order stays full', () => this.bags.clearBag(cardId, bagName));
    const orderId = session?.orderId ?? note.orderId;
    const finalAmount = note.total;
    const duration = Date.now() - (session?.startedAt ?? Date.parse(note.sentAt));
    const facts = { checkoutId, orderId, cardId, bagName, success: true, finalAmount, duration };
    this.publish(Events.CHECKOUT_COMPLETED, facts);
    const told = { id: bagName, name: bagName, currency, totalTax, totalPrice: finalAmount };
    this.publish(Events.BAG_CHECKOUT, { cardId, bag: told, orderId });
    // Of a payment a sheet tells, also after a restart. Without one the person finds an empty bag.
    if (!session && note.offerIds) {
      this.publish(Events.UI_TOAST_SHOW, { message: translate('bag.orderSent'), type: 'success' });
    }
  }

  private async execute(session: CheckoutSession): Promise<CheckoutResult> {
    const { openOrders } = this.sources;
    const note = this.noteOf(session);
    try {
      if (session.decision.type === CheckoutType.PAID) throw systemError('This order has to be paid');
      this.validate(session);
      await openOrders.submit(note, () => this.send(session));
    } catch (cause) {
      // As long as nobody knows what became of the order, its offers stay held for it.
      if (!openOrders.find(note.orderId)) this.releaseOffers(note.orderId);
      return this.fail(session, cause);
    }
    this.offerNotifications();
    return this.resultOf(session);
  }

  private async reserveOffers(request: CheckoutRequest, { id, masterId }: Order): Promise<void> {
    const { offerIntegrationService } = this.sources;
    const used = request.bagData.discountsApplied.filter(({ offerId }) => offerId);
    const discounts = used.map(({ amount, ...discount }) => ({ ...discount, calculatedAmount: amount }));
    for (const { reservationId } of await offerIntegrationService.reserveOffers(discounts, request))
      offerIntegrationService.attachOrderInfo(reservationId, id, masterId);
  }

  /** Nothing came of the order. */
  releaseOffers(orderId: string, reason: RollbackReason = RollbackReason.PAYMENT_FAILED): void {
    void this.sources.offerIntegrationService.rollbackOrder(orderId, reason);
  }

  private async send(session: CheckoutSession): Promise<void> {
    const { orderService } = this.sources;
    const { payload, decision } = session;
    const isFree = decision.type === CheckoutType.FREE;
    session.orderId = orderIdOf(
      await (isFree ? orderService.submitOrder(payload) : orderService.submitOrderPay(payload)),
    );
  }

  private validate(session: CheckoutSession): void {
    session.state = CheckoutState.VALIDATING;
    const { checkoutId, request } = session;
    const expiredAt = request.bagData.fulfillment?.scheduled?.minTime;
    if (expiredAt && Date.parse(expiredAt) < Date.now()) {
      this.publish(Events.FULFILLMENT_EXPIRED, { checkoutId, expiredAt });
      const message = 'Fulfillment time window has expired. Please select a new time.';
      throw new AppError({ code: COMMERCE.FULFILLMENT_EXPIRED, message });
    }
  }

  /** Refusals that the person can mend are a result; the others are thrown. */
  private fail(session: CheckoutSession, cause: unknown): CheckoutResult {
    const { checkoutId, state: stage } = session;
    const error = toAppError(cause);
    const consequence = consequenceOf(error);
    const message = messageOr(cause);
    if (consequence) {
      const facts = { checkoutId, errorCode: error.code, errorMessage: message, stage, handled: true };
      this.publish(Events.CHECKOUT_BUSINESS_ERROR, facts);
    }
    if (consequence?.isMendable) {
      const entry = { timestamp: new Date().toISOString(), stage, message, code: error.code, details: error.details };
      return this.resultOf(session, { errors: [entry], isShortOfStock: consequence.isShortOfStock });
    }
    this.publish(Events.CHECKOUT_FAILED, { checkoutId, error: message, stage: CheckoutState.FAILED });
    throw cause instanceof AppError ? cause : systemError(`Checkout execution failed: ${message}`, cause);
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
    await offerIntegrationService.spendFor(orderId, offerId, personId);
  }

  private async tolerate(failure: string, step: () => Promise<unknown>): Promise<void> {
    try {
      await step();
    } catch (cause) {
      log.warn(failure, {}, cause);
    }
  }

  /** The courier gets the place's own address and position. */
  private async withPlace(order: Order): Promise<Order> {
    const { destination } = order.fulfillment ?? {};
    const placeId = destination?.id ?? destination?.placeId;
    if (!order.fulfillment || !destination || !placeId) return order;
    try {
      const place = await this.sources.placeService.getPlaceById(placeId);
      if (!place) return order;
      return { ...order, fulfillment: { ...order.fulfillment, destination: addressedAt(destination, place) } };
    } catch (cause) {
      log.warn('The place of an order can’t be read', { placeId }, cause);
      return order;
    }
  }

  private resultOf(
    { checkoutId, orderId, payload, request }: CheckoutSession,
    { paymentResult, errors = [], isShortOfStock }: ResultFacts = {},
  ): CheckoutResult {
    const { bagData } = request;
    const { subtotalPrice, totalDiscounts, totalTax, totalPrice, fulfillment } = bagData;
    const goods = bagData.items.reduce((sum, { price }) => sum + price, 0);
    return {
      success: errors.length === 0,
      checkoutId,
      ...(errors.length === 0 && !paymentResult && { orderId: orderId ?? payload.order.id }),
      totalAmount: isShortOfStock ? goods : subtotalPrice,
      discountAmount: isShortOfStock ? 0 : totalDiscounts,
      taxAmount: totalTax,
      finalAmount: isShortOfStock ? goods : totalPrice,
      fulfillmentMethod: fulfillment,
      paymentResult,
      errors,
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

  private forget(checkoutId: string): void {
    this.sessions.delete(checkoutId);
    this.sources.openOrders.unfollow(checkoutId);
  }

  private require(checkoutId: string): CheckoutSession {
    const session = this.sessions.get(checkoutId);
    if (session) return session;
    throw new AppError({ code: COMMERCE.BAG_NOT_FOUND, message: 'Checkout session not found' });
  }

  private publish(event: string, data: object): void {
    this.sources.eventEmitter.emit<string>(event, data, EMITTER);
  }
}

interface ResultFacts {
  readonly paymentResult?: unknown;
  readonly errors?: readonly CheckoutErrorEntry[];
  readonly isShortOfStock?: boolean;
}

function addressedAt(destination: Partial<Destination>, { addressList, geo }: Place): Partial<Destination> {
  const [address] = addressList;
  const { geo: _position, ...known } = destination;
  return {
    ...known,
    street: address?.street ?? known.street,
    state: address?.state ?? known.state,
    postCode: address?.postCode ?? known.postCode,
    ...(geo?.coordinates.length === 2 && { geo: { type: 'Point', coordinates: [...geo.coordinates] } }),
  };
}
