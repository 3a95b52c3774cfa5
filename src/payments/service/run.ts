/**
 * Pays with one or more methods: one call to the server for all of them, then each is confirmed. Ends only when it
 * is known what became of the money. What fails takes nothing, and what was taken gives the goods.
 */
import type { OpenOrders, OrderNote } from '@/commerce/openOrders';
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { NETWORK, PAYMENT, Service, VALIDATION } from '@/core/errors/codes';
import { emitError } from '@/core/errors/report';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getField, getText, objectsIn, type PlainObject } from '@/core/util/objects';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { RemoteService } from '@/remote/service';
import { isVerdict } from '@/remote/verdict';
import { isDirect, isNativePayMethod, isPartial, PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import type { PaymentFailure, PaymentLeg, PaymentResult } from '../payment';
import type { PendingPayment, PendingPayments } from '../pendingPayments';
import { type BasePaymentProvider, type RunningPayment, requirePayable } from '../providers/provider';
import { cancelHold, forgetHold } from '../stripe/holds';
import { completeApplePaySheets, emitNativeSheetConfirmed, waitForBagCleared } from './appleSheets';

const EMITTER = 'PaymentService';
const log = logger(EMITTER);

const BAG_CLEARED_MS = 1500;

interface Part {
  readonly leg: PaymentLeg;
  readonly provider: BasePaymentProvider;
}

export interface PaymentPlan {
  readonly legs: readonly PaymentLeg[];
  readonly call: 'orderPay' | 'pay';
  /** What the server is sent beside the payments. */
  readonly body: PlainObject & { readonly options?: PlainObject };
  /** An order's own. */
  readonly idempotencyKey?: string;
  readonly note: OrderNote;
  /** "card" for a membership, else "product". */
  readonly type: string;
}

export interface RunSources {
  readonly eventEmitter: EventBus;
  readonly remoteService: Pick<RemoteService, 'call'>;
  readonly openOrders: Pick<OpenOrders, 'send' | 'amend' | 'refuse'>;
  readonly pendingPayments: PendingPayments;
}

/** Vouchers and balances first, so that the person pays the rest last. */
export const sortPaymentsByPart = (legs: readonly PaymentLeg[]): PaymentLeg[] => [
  ...legs.filter(({ method }) => isPartial(method)),
  ...legs.filter(({ method }) => !isPartial(method)),
];

export class PaymentRun {
  private pending: PendingPayment | undefined;
  private commitment: Promise<void> | undefined;
  private committedRows: readonly PlainObject[] = [];
  private isAnnounced = false;
  private sheetClosed: Promise<void> | undefined;

  constructor(
    private readonly plan: PaymentPlan,
    private readonly parts: readonly Part[],
    private readonly sources: RunSources,
    private readonly correlationIdOf: (leg: PaymentLeg, paymentId: string) => string,
  ) {}

  /** What would be sent. */
  async prepare(): Promise<PlainObject> {
    this.requireOneAsking();
    // Of a card capturing is a hold, and only an order takes it or gives it back.
    const parts = await this.capture(({ leg }) => leg.method !== PaymentMethodType.CARD);
    await this.completeSheets(parts, false);
    return this.bodyOf(parts);
  }

  async pay(): Promise<PaymentResult[]> {
    const { plan, sources } = this;
    this.requireOneAsking();
    if (!NetworkMonitor.isNetworkAvailable()) throw new AppError({ code: NETWORK.NETWORK_OFFLINE });
    if (plan.call === 'pay') {
      const payments = plan.legs.map(({ method, amount }) => ({ method, amount }));
      this.publish(Events.PAYMENT_STARTED, { payments, status: 'processing' });
    }
    let parts: readonly Part[] = [];
    try {
      parts = await this.capture();
      const send = () => sources.openOrders.send(plan.note, () => this.send(parts));
      const main = parts.at(-1)?.leg;
      const results = await (main ? sources.pendingPayments.during(this.describe(main), send) : send());
      await this.sheetClosed;
      return results;
    } catch (cause) {
      await this.completeSheets(parts, false);
      this.report(toAppError(cause));
      throw cause;
    } finally {
      if (this.pending) sources.pendingPayments.letGo(this.pending);
    }
  }

  private requireOneAsking(): void {
    if (this.parts.filter(({ leg, provider }) => provider.requiresInteraction(leg)).length < 2) return;
    const details = { reason: 'multiple_interactive_payments' };
    throw new AppError({ code: PAYMENT.PAYMENT_INVALID_STATE, source: Source.VALIDATION, details });
  }

  private async capture(isMeant: (part: Part) => boolean = () => true): Promise<Part[]> {
    const { masterId = '' } = this.plan.note;
    const captured = await Promise.allSettled(
      this.parts.map(async (part): Promise<Part> => {
        const { leg, provider } = part;
        // What is no order has no shop where money could be held.
        if (!isMeant(part) || (this.plan.call === 'pay' && !isNativePayMethod(leg.method))) return part;
        const credentials = { ...leg.credentials, ...(await provider.captureCredentials(leg)) };
        return { ...part, leg: { ...leg, credentials } };
      }),
    );
    const parts = captured.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []));
    const failed = captured.find((result) => result.status === 'rejected');
    if (failed) {
      await this.completeSheets(parts, false);
      this.giveBack(parts);
      throw failed.reason;
    }
    for (const { leg } of parts) {
      const { intentId, personId } = leg.credentials ?? {};
      if (!intentId || !personId) continue;
      const hold = { intentId, masterId: leg.masterId ?? masterId, personId, storeId: leg.placeId ?? '' };
      this.publish(Events.PAYMENT_PREFLIGHT_AUTHORIZED, { ...hold, method: leg.method });
    }
    return parts;
  }

  private bodyOf(parts: readonly Part[]): PlainObject {
    const { body } = this.plan;
    const isManual = parts.some(({ leg }) => leg.method === PaymentMethodType.MANUAL);
    return {
      ...body,
      payments: parts.map(({ leg, provider }) => provider.preparePayment(leg)),
      ...(isManual && { options: { ...body.options, capture: false } }),
    };
  }

  private async send(parts: readonly Part[]): Promise<PaymentResult[]> {
    const { plan, sources } = this;
    const { orderId } = plan.note;
    let reply: unknown;
    try {
      const { idempotencyKey, call } = plan;
      reply = await sources.remoteService.call('Cards', call, this.bodyOf(parts), { idempotencyKey });
      if (!getText(reply, 'payment.intent.id')) {
        const details = { reason: 'no_intent_id_in_response' };
        throw new AppError({ code: PAYMENT.PAYMENT_PROCESSING_ERROR, source: Source.BACKEND, details });
      }
    } catch (cause) {
      // Whose order has opened the door, only the order says: somebody else may stand there and pay for what they take.
      const isDecided = isVerdict(cause) && !AppError.is(cause, Service.ORDER.ORDER_MACHINE_DOOR_OPENED);
      if (isDecided) sources.openOrders.refuse(orderId, cause);
      else if ((await sources.pendingPayments.end(orderId)) === 'accepted') {
        this.leaveHeld(parts);
        return this.paidAfterAll(parts);
      }
      this.giveBack(parts);
      throw cause;
    }
    this.leaveHeld(parts);
    this.closeSheet(parts, getText(reply, 'payment.intent.id') ?? '');
    return this.confirm(parts, reply);
  }

  private completeSheets(parts: readonly Part[], success: boolean): Promise<void> {
    const legs = parts.map(({ leg }) => leg);
    return completeApplePaySheets(this.sources.eventEmitter, legs, success);
  }

  /** The server has the order, whatever the other parts still do. */
  private closeSheet(parts: readonly Part[], paymentId: string): void {
    const { eventEmitter } = this.sources;
    const legs = parts.map(({ leg }) => leg);
    const sheet = legs.find(({ credentials }) => credentials?.__applePayTxId);
    if (!sheet) return;
    emitNativeSheetConfirmed(eventEmitter, legs, paymentId);
    const patience = this.plan.call === 'orderPay' ? BAG_CLEARED_MS : 0;
    this.sheetClosed = waitForBagCleared(eventEmitter, sheet.cardId, patience).then(() =>
      this.completeSheets(parts, true),
    );
  }

  /** One after the other, up to the first that fails. */
  private async confirm(parts: readonly Part[], reply: unknown): Promise<PaymentResult[]> {
    const { sources, plan } = this;
    const { orderId } = plan.note;
    const payment = this.runningPayment(parts, reply);
    const main = parts.at(-1)?.leg;
    if (main) {
      const { provider, method } = main;
      sources.openOrders.amend(orderId, { payment: { provider, method, intent: { id: payment.id } } });
    }
    const results: PaymentResult[] = [];
    for (const { leg, provider } of parts) {
      const result = await provider.confirmPayment(leg, payment);
      const details = { ...result.details, intentStatus: payment.status };
      results.push({ ...result, details, syncData: this.rowsOf(reply) });
      if (!result.success) break;
    }
    const last = results.at(-1);
    if (!last?.success) {
      // Nothing may stay taken. Until the server has said so, nobody tries again.
      if ((await sources.pendingPayments.end(orderId)) === 'accepted') return this.paidAfterAll(parts);
      if (this.pending) sources.pendingPayments.forget(this.pending);
      if (last?.error) this.report(last.error);
      return results;
    }
    if (last.status === 'processing') {
      this.keepOpen(parts, payment.id);
      return results;
    }
    if (this.pending) sources.pendingPayments.forget(this.pending);
    await sources.pendingPayments.accept(orderId);
    this.publish(Events.PAYMENT_COMPLETED, {
      results: results.map(({ transactionId, status }) => ({ transactionId, status })),
    });
    return results;
  }

  private runningPayment(parts: readonly Part[], reply: unknown): RunningPayment {
    const text = (name: string): string | undefined => getText(reply, `payment.intent.${name}`);
    const id = text('id') ?? '';
    const { sources } = this;
    // Who pays at once also tells the shop; the others may do it before the person has paid elsewhere.
    const teller = parts.find(({ leg, provider }) => provider.requiresInteraction(leg) && isDirect(leg.method));
    return {
      id,
      isOrder: this.plan.call === 'orderPay',
      status: text('status') ?? '',
      clientSecret: text('clientSecret'),
      url: text('action.webUrl') ?? text('action.url'),
      announceOrder: (leg) => {
        if (this.isAnnounced || (teller && teller.leg !== leg)) return;
        this.isAnnounced = true;
        const { cardId, method, provider } = leg;
        this.publish(Events.ORDER_COMMITTED, { cardId, paymentId: id, provider, method });
      },
      commit: async (leg) => {
        // Earlier the server would take the parts that are paid for the whole.
        if (parts.at(-1)?.leg !== leg) return;
        this.commitment ??= sources.pendingPayments.commit(this.take(leg, id)).then((rows) => {
          this.committedRows = rows;
        });
        await this.commitment;
      },
      waitForReturn: (leg, page) => sources.pendingPayments.waitForReturn(this.take(leg, id), page),
    };
  }

  /** Notes what is to be finished, also by the next start of the app. */
  private take(leg: PaymentLeg, paymentId: string): PendingPayment {
    if (this.pending) return this.pending;
    const pending = { ...this.describe(leg), paymentId, correlationId: this.correlationIdOf(leg, paymentId) };
    this.sources.pendingPayments.take(pending);
    this.pending = pending;
    return pending;
  }

  /** Before the server has given it a name. */
  private describe({ method, provider, payee }: PaymentLeg): PendingPayment {
    const { call, type, body, note } = this.plan;
    const { orderId, masterId, personId, payerId, total: totalPrice, currency } = note;
    return {
      correlationId: `order-${orderId}`,
      paymentId: '',
      orderId,
      method,
      provider,
      masterId,
      personId,
      payerId,
      totalPrice,
      currency,
      payee,
      type,
      isOrderPayment: call === 'orderPay',
      isHeld: body.options?.skipItems === true,
      createdAt: Date.now(),
    };
  }

  /** The person or the bank takes longer: the payment stays open, and is asked about. */
  private keepOpen(parts: readonly Part[], paymentId: string): void {
    const leg = parts.at(-1)?.leg;
    if (!leg) return;
    this.sources.pendingPayments.keep(this.take(leg, paymentId));
  }

  /** The answer was lost, and the server has taken the order all the same. */
  private paidAfterAll(parts: readonly Part[]): PaymentResult[] {
    if (this.pending) this.sources.pendingPayments.forget(this.pending);
    return parts.map(({ leg: { provider, method, amount, currency, capture } }) => ({
      success: true,
      status: 'completed',
      transactionStatus: capture === false ? 'authorized' : 'captured',
      details: { provider, method, amount, currency },
    }));
  }

  /** Those of the commit come first: before it nothing was bought. */
  private rowsOf(reply: unknown): readonly PlainObject[] {
    return this.committedRows.length > 0 ? this.committedRows : objectsIn(getField(reply, 'sync', 'list'));
  }

  /** The order has taken it. */
  private leaveHeld(parts: readonly Part[]): void {
    for (const { leg } of parts) if (leg.credentials?.intentId) forgetHold(leg.credentials.intentId);
  }

  private giveBack(parts: readonly Part[]): void {
    const { note } = this.plan;
    for (const { leg } of parts) {
      const { intentId, personId } = leg.credentials ?? {};
      if (!intentId || !personId || !leg.placeId) continue;
      const hold = { intentId, personId, masterId: leg.masterId ?? note.masterId, storeId: leg.placeId };
      void cancelHold(this.sources.remoteService, hold, 'orderpay_failed');
    }
  }

  private report({ code, message }: PaymentFailure): void {
    if (code === Service.PAYMENT.PAYMENT_CANCELED) return;
    const methods = this.plan.legs.map(({ method }) => method);
    log.warn('A payment has failed', { code, methods });
    const details = { error: message || code };
    emitError(new AppError({ code: Service.PAYMENT.PAYMENT_FAILED, source: Source.BACKEND, details }), 'payment');
  }

  private publish(event: string, data: object): void {
    this.sources.eventEmitter.emit<string>(event, data, EMITTER);
  }
}

export function requireLegs(legs: readonly PaymentLeg[]): void {
  const refuse = (details: PlainObject): AppError =>
    new AppError({ code: VALIDATION.VALIDATION_REQUIRED, source: Source.VALIDATION, details });
  if (legs.length === 0) throw refuse({ field: 'payments', reason: 'empty_array' });
  if (legs.some(({ provider }) => !provider)) {
    throw new AppError({ code: PAYMENT.PAYMENT_INVALID_METHOD, source: Source.VALIDATION });
  }
  legs.forEach(requirePayable);
}
