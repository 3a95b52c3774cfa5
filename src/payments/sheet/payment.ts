/**
 * One payment, from the choice of how to pay to the end that the server knows of. The sheet shows it and may close
 * at any time; what has been sent goes on without it.
 */
import type { OpenOrders } from '@/commerce/openOrders';
import type { OrderService } from '@/commerce/orderService';
import { type CheckoutPayload, isTooLate } from '@/commerce/orders';
import { AppError, toAppError } from '@/core/errors/appError';
import { COMMERCE, NETWORK, PAYMENT, Service } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate, translateFromData } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { formatCurrencyDisplay } from '@/core/money/money';
import { generateId, generateShortId } from '@/core/util/ids';
import { getField, objectsIn } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { isVerdict } from '@/remote/verdict';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { authorise, findQuestion } from '../authorise/authorise';
import type { CodeReader, StaffProof } from '../authorise/staffCode';
import type { PaymentLimits, PaymentMethod } from '../methods';
import type { PaymentLeg, PaymentResult, PlainPayment } from '../payment';
import { buildErrorMessage, formatPaymentError, isAboutOrder, voucherRefusalOf } from '../paymentErrors';
import type { PaymentService } from '../paymentService';
import type { PendingPayment, PendingPayments } from '../pendingPayments';
import { type PaymentOutcome, type PaymentRequest, primaryMethodOf, type SelectedPayment, subjectOf } from '../request';
import { addMethod, toNewMethod } from '../selection/addMethod';
import { comparePaymentMethods, PaymentChoice } from '../selection/choice';
import { ShownState } from './shownState';

export type Stage = 'items' | 'choice' | 'asking' | 'paying' | 'paid' | 'refused' | 'over';

export interface PaymentView {
  readonly stage: Stage;
  readonly methods: readonly PaymentMethod[];
  readonly choice: PaymentChoice;
  /** Why there is nothing paid yet, in the person's words. */
  readonly problem?: string;
  /** The person pays in another app or on a page, and may do it later. */
  readonly isElsewhere?: boolean;
  /** Nobody can hear now how it ends. */
  readonly isOffline?: boolean;
  /** The method that is being set up. */
  readonly settingUp?: string;
}

export interface PaymentSources {
  readonly eventEmitter: EventBus;
  readonly paymentService: PaymentService;
  readonly pendingPayments: Pick<PendingPayments, 'end' | 'resume' | 'findPage'>;
  readonly openOrders: Pick<OpenOrders, 'send' | 'accept' | 'refuse'>;
  readonly orderService: Pick<OrderService, 'submitOrder'>;
  readonly orvikCodeService: CodeReader;
}

/** What people see before the sheet goes on. */
const SEEN_MS = { paid: 2000, refused: 1200 };
const LONGEST_PAUSE_MS = 15_000;

const log = logger('PaymentSheet');

export const isCancelled = ({ error }: PaymentResult): boolean => error?.code === Service.PAYMENT.PAYMENT_CANCELED;

const wordsForOffline = (): string => formatPaymentError(NETWORK.NETWORK_OFFLINE, translateFromData);

function failureOf(cause: unknown): PaymentResult {
  const { code, message, details } = toAppError(cause, { defaultCode: PAYMENT.PAYMENT_PROCESSING_ERROR });
  return { success: false, status: 'failed', transactionStatus: 'failed', error: { code, message, details } };
}

/** The phone's wallet opens with a press, and a voucher is used up whole. */
const SHOWN_FIRST: ReadonlySet<string> = new Set([
  PaymentMethodType.APPLEPAY,
  PaymentMethodType.GOOGLEPAY,
  PaymentMethodType.VOUCHER,
]);

export class Payment {
  private readonly state: ShownState<PaymentView>;
  private payload: CheckoutPayload | undefined;
  private orderId: string;
  private outcome: PaymentOutcome = { status: 'cancelled' };
  private running: Promise<void> = Promise.resolve();
  private isLeft = false;
  private correlationId: string | undefined;
  /** Everybody has heard already how it has ended. */
  isAnnounced = false;

  constructor(
    readonly request: PaymentRequest,
    limits: PaymentLimits | undefined,
    private readonly sources: PaymentSources,
    /** Aborted when the person has signed out. */
    private readonly signal: AbortSignal,
  ) {
    const { order, config } = request;
    this.payload = order.mode === 'orderpay' ? order.payload : undefined;
    this.orderId = this.payload?.order.id ?? ((order.mode === 'pay' && order.id) || generateId());
    const terms = { total: this.total, currency: this.currency, limits };
    const methods = config.availableMethods;
    this.state = new ShownState<PaymentView>({
      stage: config.showItems && this.items.length > 0 ? 'items' : 'choice',
      methods,
      choice: this.chooseFrom(methods, new PaymentChoice(terms)),
    });
  }

  private chooseFrom(methods: readonly PaymentMethod[], nothing: PaymentChoice): PaymentChoice {
    return preselect(nothing.withVouchers(methods), [...methods].sort(this.inOrder));
  }

  /** As people read them: what lies on the card that is paid with comes first. */
  get inOrder() {
    return comparePaymentMethods(this.request.context.payerCardId);
  }

  get total(): number {
    const { order } = this.request;
    return order.mode === 'pay' ? order.totalPrice : (order.display?.totalPrice ?? order.payload.order.totalPrice);
  }

  get currency(): string {
    const { order } = this.request;
    return order.mode === 'pay' ? order.currency : (order.display?.currency ?? order.payload.order.currency);
  }

  get items() {
    const { order } = this.request;
    return (order.mode === 'pay' ? order.items : (order.display?.items ?? order.payload.order.items)) ?? [];
  }

  /** False holds the money without taking it. */
  get isTaken(): boolean {
    const { order } = this.request;
    const options = order.mode === 'pay' ? order.options : order.payload.options;
    return options?.capture !== false;
  }

  /** To whom the money goes, by one name whichever way it is paid. */
  get payee(): string | undefined {
    return this.request.config.availableMethods.find(({ payee }) => payee)?.payee ?? this.request.context.brandName;
  }

  /** The last try has ended without a payment. */
  get hasFailed(): boolean {
    return this.outcome.status === 'failed';
  }

  /** What the shop's staff takes itself. */
  get atCounter(): SelectedPayment | undefined {
    return this.uses(PaymentMethodType.MANUAL);
  }

  private uses(type: PaymentMethodType): SelectedPayment | undefined {
    return this.view.choice.payments.find(({ method }) => method.type === type);
  }

  isFor(orderId: string): boolean {
    return this.orderId === orderId;
  }

  get read(): () => PaymentView {
    return this.state.read;
  }

  get follow() {
    return this.state.follow;
  }

  private get view(): PaymentView {
    return this.state.read();
  }

  // --- choosing

  /** The sheet has opened. Answers what ends with it. */
  readonly begin = (): (() => void) => {
    if (this.view.stage === 'choice' && !this.request.config.mustPress) this.payAtOnce();
    const { eventEmitter } = this.sources;
    const releases = [
      eventEmitter.on<string>(Events.NETWORK_OFFLINE, () => this.show({ isOffline: true })),
      eventEmitter.on<string>(Events.NETWORK_ONLINE, () => {
        this.show({ isOffline: false });
        this.forgetOffline();
      }),
    ];
    return () => {
      for (const release of releases) release();
    };
  };

  private readonly forgetOffline = (): void => {
    const { stage, problem } = this.view;
    const isOver = stage === 'choice' && problem === wordsForOffline() && NetworkMonitor.isNetworkAvailable();
    // Whoever has looked away for a second still reads that nothing was paid.
    const isUnpaid = this.outcome?.status === 'failed';
    if (isOver) this.show({ problem: isUnpaid ? translate('payment.paymentFailed') : undefined });
  };

  readonly showMethods = (): void => {
    if (this.view.stage !== 'items') return;
    this.show({ stage: 'choice' });
    this.payAtOnce();
  };

  readonly choose = (method: PaymentMethod): void => {
    if (this.view.stage !== 'choice') return;
    const { choice } = this.view;
    if (method.requiresSetup && !NetworkMonitor.isNetworkAvailable()) this.show({ problem: wordsForOffline() });
    else if (method.requiresSetup) void this.setUp(method);
    else this.show({ choice: choice.selectMethodSmart(method), problem: undefined });
  };

  readonly drop = (key: string): void => {
    if (this.view.stage === 'choice') this.show({ choice: this.view.choice.remove(key), problem: undefined });
  };

  readonly adjust = (key: string, delta: number): void => {
    if (this.view.stage === 'choice') this.show({ choice: this.view.choice.adjust(key, delta) });
  };

  private get query() {
    const { masterId: cardMasterId, payerCardId: cardId, ...context } = this.request.context;
    const { personId, placeId, country, fulfillmentType, explicitPayments } = context;
    const { currency } = this;
    return { cardMasterId, cardId, personId, placeId, country, fulfillmentType, explicitPayments, currency };
  }

  /** The new card is chosen at once: that is what the person has added it for. */
  private async setUp(method: PaymentMethod): Promise<void> {
    if (this.view.settingUp) return;
    this.show({ settingUp: method.key, problem: undefined });
    try {
      const { paymentService } = this.sources;
      const added = await addMethod({ method, source: 'payment_sheet' }, this.query, paymentService);
      if (added) this.offer(added);
    } catch (cause) {
      log.warn('A payment method could not be added', { type: method.type }, cause);
      this.show({ problem: translate('payment.setupFailed') });
    } finally {
      this.show({ settingUp: undefined });
    }
  }

  private offer(added: PaymentMethod): void {
    const { methods, choice } = this.view;
    // Whoever sells may have left out some of the others.
    const others = methods.filter(({ requiresSetup, key }) => !requiresSetup && key !== added.key);
    this.show({ methods: [...others, added], choice: choice.select(added) });
  }

  // --- paying

  /** With a single way to pay nothing is left to choose; but nothing is taken before somebody has agreed. */
  private payAtOnce(): void {
    const { methods, choice } = this.view;
    const [only] = methods;
    if (methods.length !== 1 || !only || only.requiresSetup || !choice.isReady || choice.total === 0) return;
    if (SHOWN_FIRST.has(only.type)) return;
    if (choice.due > this.total || findQuestion(choice.payments) === 'none') return;
    void this.pay({ onlyIfAsked: true });
  }

  /** A second press while it runs does nothing. */
  readonly pay = async ({ onlyIfAsked = false } = {}): Promise<void> => {
    const { stage, choice } = this.view;
    if (stage !== 'choice' || !choice.isReady || this.view.settingUp) return;
    this.show({ stage: 'asking', problem: undefined });
    const proof = await this.askFor(choice.payments, onlyIfAsked);
    // Who has left meanwhile has not agreed.
    if (!proof || this.isLeft || this.signal.aborted) {
      this.show({ stage: 'choice' });
      return;
    }
    this.show({ stage: 'paying', isElsewhere: false });
    this.outcome = { status: 'cancelled' };
    this.running = this.run(choice.payments, proof);
    await this.running;
  };

  private async askFor(
    payments: readonly SelectedPayment[],
    onlyIfAsked: boolean,
  ): Promise<Partial<StaffProof> | null> {
    const { masterId, merchantIds = [] } = this.request.context;
    const { choice } = this.view;
    if (choice.total === 0) return {};
    const { currency } = this;
    try {
      return await authorise(payments, this.sources.orvikCodeService, {
        masterId,
        merchantIds,
        currency,
        mustAsk: onlyIfAsked,
        // The phone's prompt can cover the sheet.
        promptMessage: translate('payment.payAmount', { amount: formatCurrencyDisplay(choice.due, currency) }),
      });
    } catch (cause) {
      log.warn('Authorization failed', { masterId }, cause);
      this.show({ problem: translate('payment.authorize.refused') });
      return null;
    }
  }

  private async run(payments: readonly SelectedPayment[], proof: Partial<StaffProof>): Promise<void> {
    const release = this.sources.eventEmitter.on(Events.PAYMENT_REDIRECT_REQUIRED, ({ correlationId }) => {
      this.correlationId = correlationId;
      this.show({ isElsewhere: true });
    });
    try {
      if (this.request.config.dryRun) return await this.rehearse(payments, proof);
      const sent = await this.send(payments, proof).catch(failureOf);
      this.settle(sent.success && sent.status === 'processing' ? await this.waitForEnd(sent) : sent);
    } finally {
      release();
    }
  }

  /** Nobody pays: the caller gets what would be sent. */
  private async rehearse(payments: readonly SelectedPayment[], proof: Partial<StaffProof>): Promise<void> {
    const { paymentService } = this.sources;
    const legs = payments.map((payment) => this.legOf(payment, proof));
    const { masterId } = this.request.context;
    const options = { dryRun: true } as const;
    try {
      const body = this.payload
        ? legs.length > 0 && (await paymentService.processOrderPayment(this.payload, legs, masterId, options))
        : await paymentService.processPayments(legs, this.plainPayment, options);
      this.outcome = { status: 'dryrun', body: { ...(body || this.payload) } };
      this.finish('paid', 'over');
    } catch (cause) {
      this.settle(failureOf(cause));
    }
  }

  private get plainPayment(): PlainPayment {
    const { order, context } = this.request;
    const { masterId, personId, placeId } = context;
    const options = order.mode === 'pay' ? order.options : undefined;
    const plain = { id: this.orderId, totalPrice: this.total, currency: this.currency, items: this.items };
    return {
      masterId,
      personId,
      placeId,
      options,
      subject: subjectOf(this.request),
      order: options?.storeId ? { ...plain, storeId: options.storeId } : plain,
    };
  }

  private async send(payments: readonly SelectedPayment[], proof: Partial<StaffProof>): Promise<PaymentResult> {
    const { paymentService } = this.sources;
    const { masterId, payerCardId: cardId, bagName, checkoutId } = this.request.context;
    if (this.payload && isTooLate(this.payload.order)) throw new AppError({ code: COMMERCE.FULFILLMENT_EXPIRED });
    if (this.payload && payments.length === 0) return this.orderForFree(this.payload);
    const legs = payments.map((payment) => this.legOf(payment, proof));
    if (this.payload) {
      const origin = cardId && bagName ? { cardId, bagName, checkoutId } : { subject: subjectOf(this.request) };
      return paymentService.processOrderPayment(this.payload, legs, masterId, origin);
    }
    return (await paymentService.processPayments(legs, this.plainPayment)).at(-1) ?? failureOf(undefined);
  }

  private legOf({ method, amount }: SelectedPayment, { staffId, intent }: Partial<StaffProof>): PaymentLeg {
    const { type, provider, key, name, paymentMethodId, customerId } = method;
    const { masterId, payerCardId: cardId, placeId, country, personId } = this.request.context;
    const { currency } = this;
    const isHeld = !this.isTaken || type === PaymentMethodType.MANUAL;
    return {
      method: type,
      provider,
      amount,
      currency,
      masterId,
      cardId,
      placeId,
      country,
      key,
      payee: this.payee ?? name,
      ...(isHeld && { capture: false }),
      details: {
        totalPrice: this.total,
        currency,
        items: this.items.map(({ title, price }) => ({ label: title, amount: { value: price, currency } })),
        ...(type === PaymentMethodType.MANUAL && { staffId, intent }),
      },
      credentials: { personId, paymentMethodId, customerId },
    };
  }

  private async orderForFree(payload: CheckoutPayload): Promise<PaymentResult> {
    const { openOrders, orderService, pendingPayments } = this.sources;
    const { order, personId, type } = payload;
    const { masterId, payerCardId: cardId, bagName, checkoutId } = this.request.context;
    const bag = bagName ? { cardId, bagName, checkoutId } : { subject: subjectOf(this.request) };
    const sentAt = new Date().toISOString();
    const note = { orderId: order.id, masterId, personId, type, total: 0, currency: this.currency, sentAt, ...bag };
    const done: PaymentResult = { success: true, status: 'completed', transactionStatus: 'captured' };
    try {
      const reply = await openOrders.send(note, () => orderService.submitOrder(payload));
      await openOrders.accept(order.id);
      return { ...done, syncData: objectsIn(getField(reply, 'sync', 'list')) };
    } catch (cause) {
      if (isVerdict(cause)) openOrders.refuse(order.id, cause);
      else if ((await pendingPayments.end(order.id)) === 'accepted') return done;
      throw cause;
    }
  }

  /**
   * The person may still pay on their bank's page or with another phone. The server is asked now and then: nobody
   * comes back by a link from there.
   */
  private async waitForEnd(sent: PaymentResult): Promise<PaymentResult> {
    const { eventEmitter, pendingPayments } = this.sources;
    this.show({ isElsewhere: true });
    const ended = new AbortController();
    let end: PaymentResult | undefined;
    const release = eventEmitter.on(Events.PAYMENT_RECOVERY_COMPLETED, ({ pending, result }) => {
      if (pending.paymentId !== sent.transactionId) return;
      end = result;
      this.isAnnounced = true;
      ended.abort();
    });
    const stop = () => ended.abort();
    this.signal.addEventListener('abort', stop);
    if (this.signal.aborted) stop();
    try {
      for (let pause = 2000; !ended.signal.aborted; pause = Math.min(pause * 1.5, LONGEST_PAUSE_MS)) {
        await delay(pause, ended.signal);
        if (!ended.signal.aborted) await pendingPayments.resume();
      }
      return end ?? failureOf({ code: Service.PAYMENT.PAYMENT_CANCELED });
    } finally {
      release();
      this.signal.removeEventListener('abort', stop);
    }
  }

  /** Where the person pays, for who has closed it too early. */
  findPage(): (() => void) | undefined {
    return this.view.isElsewhere ? this.sources.pendingPayments.findPage(this.orderId) : undefined;
  }

  /** The person wants to pay otherwise. Whether they still can, the server says. */
  readonly giveUp = async (): Promise<void> => {
    const { pendingPayments } = this.sources;
    if (this.view.stage !== 'paying' || !this.view.isElsewhere) return;
    await pendingPayments.end(this.orderId);
    await pendingPayments.resume();
  };

  private settle(result: PaymentResult): void {
    if (this.signal.aborted) return;
    if (result.success) {
      this.outcome = { status: 'success', result };
      this.tellOfSuccess(result);
      // There nothing is paid yet, and Apple's own sheet has said that it is.
      const isTold = this.atCounter || this.uses(PaymentMethodType.APPLEPAY);
      if (isTold) this.show({ stage: 'over', isElsewhere: false });
      else this.finish('paid', 'over');
      return;
    }
    this.renew();
    if (isCancelled(result)) {
      this.show({ stage: 'choice', isElsewhere: false });
      return;
    }
    const hasVoucher = this.uses(PaymentMethodType.VOUCHER) !== undefined;
    const error = result.error && hasVoucher ? voucherRefusalOf(result.error) : result.error;
    this.outcome = { status: 'failed', result: { ...result, error } };
    this.show({ problem: buildErrorMessage(error, translateFromData), methods: this.withAnotherCard() });
    this.finish('refused', isAboutOrder(error?.code) ? 'over' : 'choice');
    void this.renewMethods();
  }

  /** What was refused may have been spent elsewhere. People choose anew among what there still is. */
  private async renewMethods(): Promise<void> {
    const { methods: before, choice } = this.view;
    const [methods] = await Promise.all([
      this.sources.paymentService.renewMethods(before, this.query),
      delay(SEEN_MS.refused, this.signal),
    ]);
    const amountOf = ({ key }: PaymentMethod) => methods.find((method) => method.key === key)?.amount;
    if (this.view.stage !== 'choice' || before.every((method) => method.amount === amountOf(method))) return;
    this.show({ methods, choice: this.chooseFrom(methods, new PaymentChoice(choice.terms)) });
  }

  /** Whose card was refused can add another one here, and need not leave what they are about to pay. */
  private withAnotherCard(): readonly PaymentMethod[] {
    const { methods } = this.view;
    const refused = this.uses(PaymentMethodType.CARD)?.method;
    if (!refused || methods.some(({ requiresSetup }) => requiresSetup)) return methods;
    return [...methods, toNewMethod(refused)];
  }

  /** It is paid, whatever the caller makes of it. */
  private tellOfSuccess(result: PaymentResult): void {
    try {
      this.request.config.onSuccess?.(result);
    } catch (cause) {
      log.error('What follows a payment has failed', { orderId: this.orderId }, cause);
    }
  }

  /** A new try is a new order: the server has decided on the old one. */
  private renew(): void {
    this.orderId = generateId();
    const { payload, orderId } = this;
    if (!payload) return;
    this.payload = { ...payload, idempotencyKey: generateId(), order: { ...payload.order, id: orderId } };
  }

  private finish(shown: 'paid' | 'refused', then: Stage): void {
    this.show({ stage: shown, isElsewhere: false });
    setTimeout(() => {
      if (this.view.stage !== shown) return;
      this.show({ stage: then });
      this.forgetOffline();
    }, SEEN_MS[shown]);
  }

  // --- the end

  /** The sheet has closed. Resolves when nothing can be charged any more. */
  async leave(): Promise<{ readonly outcome: PaymentOutcome; readonly isLate: boolean }> {
    this.isLeft = true;
    const isLate = this.view.stage === 'paying';
    if (isLate) this.request.config.onLeft?.();
    await this.running;
    return { outcome: this.outcome, isLate };
  }

  /** As those are noted that end without a sheet. */
  describe({ transactionId = '' }: PaymentResult): PendingPayment {
    const { choice } = this.view;
    const { masterId, personId = '' } = this.request.context;
    const main = primaryMethodOf(choice.payments);
    return {
      correlationId: this.correlationId ?? `local-${Date.now()}-${generateShortId()}`,
      paymentId: transactionId,
      orderId: this.orderId,
      masterId,
      personId,
      currency: this.currency,
      method: main?.type ?? PaymentMethodType.CARD,
      provider: main?.provider ?? '',
      isOrderPayment: this.payload !== undefined,
      type: this.payload?.type ?? 'product',
      totalPrice: choice.due,
      payee: this.payee ?? main?.name,
      createdAt: Date.now(),
    };
  }

  /** Whether somebody who has left it begins anew what it pays for. */
  isLeftFor(subject: string): boolean {
    return this.isLeft && subject === subjectOf(this.request);
  }

  /** Ends it unless it is paid, and says whether it was. */
  async end(): Promise<boolean> {
    await this.giveUp();
    await this.running;
    return this.outcome.status === 'success';
  }

  private show(changes: Partial<PaymentView>): void {
    this.state.change(changes);
  }
}

/** The first that can pay what is left, so that one press is enough. */
function preselect(choice: PaymentChoice, methods: readonly PaymentMethod[]): PaymentChoice {
  if (choice.isReady) return choice;
  const ready = methods.filter(({ requiresSetup }) => !requiresSetup);
  const main = ready.find(({ isPart, singleUse }) => !isPart && !singleUse);
  if (main) return choice.select(main);
  const whole = ready.find(({ type }) => type !== PaymentMethodType.VOUCHER);
  const chosen = whole && choice.select(whole);
  return chosen?.isReady ? chosen : choice;
}
