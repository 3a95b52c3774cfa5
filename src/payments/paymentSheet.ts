/** Where people pay: whoever sells something asks here, and hears the end when nothing can be charged any more. */
import type { OpenOrders } from '@/commerce/openOrders';
import { Events } from '@/core/events/catalogue';
import { translate, translateFromData } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getText } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { preloadImages } from '@/shared/ui/images/preloadImages';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import { showPendingNotice } from './authorise/PendingNotice';
import { MachineHold } from './machine/hold';
import { openMachineSheet } from './machine/openMachineSheet';
import type { HoldOutcome, HoldRequest } from './machine/request';
import type { PaymentLimits, PaymentMethod } from './methods';
import type { PaymentResult } from './payment';
import { buildErrorMessage } from './paymentErrors';
import type { PendingPayment } from './pendingPayments';
import { Recoveries } from './recovery/recoveries';
import type { RecoveredPayment } from './recovery/recoverySheet';
import {
  buildPaymentRequest,
  type PaymentOutcome,
  type PaymentRequest,
  type SelectedPayment,
  subjectOf,
} from './request';
import { openPaymentSheet } from './sheet/openPaymentSheet';
import { isCancelled, Payment, type PaymentSources } from './sheet/payment';

const EMITTER = 'PaymentSheet';
const log = logger(EMITTER);

interface SheetSources extends PaymentSources {
  readonly openOrders: PaymentSources['openOrders'] & Pick<OpenOrders, 'findBySubject' | 'giveUp' | 'isCancelled'>;
  readonly cardRepository: { findById(id: string): Promise<Card | null> };
  readonly cardMasterRepository: { findById(id: string): Promise<CardMaster | null> };
}

/** What follows when somebody's card was paid for and its buyer's screen is gone. */
type WelcomeCards = (result: PaymentResult, payment: PendingPayment) => void;

export class PaymentSheet {
  /** Of the payment sheet that was opened last, as long as it is open. */
  handle: string | undefined;
  /** Those that somebody waits for. */
  private readonly awaited = new Set<Payment | MachineHold>();
  private readonly ended = new AbortController();
  private readonly recoveries = new Recoveries(this.ended.signal);
  private releases: ReadonlyArray<() => void> = [];

  constructor(
    private readonly sources: SheetSources,
    private readonly welcomeCards: WelcomeCards,
  ) {}

  /** From now on people are told of payments that end by themselves. */
  listen(): void {
    const { eventEmitter: bus } = this.sources;
    this.releases = [
      bus.on(Events.PAYMENT_RECOVERY_STARTED, ({ pending, left }) => {
        if (this.isAwaited(pending)) return;
        const isOpen = left === 'open';
        this.recoveries.tell({
          ...factsOf(pending),
          problem: left === 'unknown' ? translate('payment.stillProcessing') : undefined,
          label: isOpen ? translate('payment.open.waiting') : undefined,
          ways: isOpen ? { end: () => this.end(pending) } : undefined,
        });
      }),
      bus.on<string>(Events.PAYMENT_METHOD_ADDED, (added) => {
        const [method, provider, last4] = ['method', 'provider', 'details.last4'].map((name) => getText(added, name));
        log.debug('A payment method was added', { method, provider, last4 });
      }),
      bus.on(Events.PAYMENT_RECOVERY_COMPLETED, ({ pending, result, recoverySource }) => {
        // Whoever has ended it themselves only reads so where they read of it already.
        if (this.isAwaited(pending) || (isCancelled(result) && !this.recoveries.isTellingOf(pending))) return;
        this.recoveries.tell({ ...factsOf(pending), ...endOf(result, pending) });
        // Whoever has sold a card still waits for a payment that only its sheet has left.
        const isSold = result.success && pending.type === 'card' && recoverySource !== 'unmounted';
        if (isSold) this.welcomeCards(result, pending);
      }),
    ];
  }

  dispose(): void {
    this.ended.abort();
    for (const release of this.releases) release();
  }

  /**
   * Settles once the sheet has closed and nothing can be charged any more: whoever closes it while a payment is
   * under way is told how that ends, and so is the caller.
   */
  async show(request: PaymentRequest): Promise<PaymentOutcome> {
    return this.run(request, async (payment) => {
      const { availableMethods, onDismiss } = request.config;
      preloadPictures(availableMethods);
      const [only, ...others] = availableMethods;
      const topUp = others.length === 0 ? await this.findTopUp(only?.cardId) : undefined;
      await openPaymentSheet(payment, topUp, this.sources.eventEmitter, (handle) => {
        this.handle = handle;
      });
      this.handle = undefined;
      onDismiss?.();
    });
  }

  /**
   * The same without the sheet, for what the person has chosen to pay with elsewhere. They are asked all the same
   * whether they agree.
   */
  payWith(chosen: readonly SelectedPayment[], request: Omit<PaymentRequest, 'config'>): Promise<PaymentOutcome> {
    const config = { availableMethods: chosen.map(({ method }) => method) };
    return this.run({ ...request, config }, async (payment) => {
      for (const { method, amount } of chosen)
        payment.adjust(method.key, amount - (payment.read().choice.find(method.key)?.amount ?? 0));
      await payment.pay({ onlyIfAsked: true });
    });
  }

  private async run(given: PaymentRequest, use: (payment: Payment) => Promise<void>): Promise<PaymentOutcome> {
    const request = buildPaymentRequest(given);
    if (!(await this.isFree(request))) return { status: 'cancelled' };
    const payment = new Payment(
      renamed(request, this.sources.openOrders),
      await this.findLimits(request),
      this.sources,
      this.ended.signal,
    );
    const end = await this.await(payment, async () => {
      await use(payment);
      return payment.leave();
    });
    if (!end) return { status: 'cancelled' };
    if (end.outcome.status === 'success' && payment.atCounter) this.tellOfCounter(payment, payment.atCounter);
    else if (end.isLate) this.tellOfLate(payment, end.outcome);
    return end.outcome;
  }

  hide(handle: string): void {
    ModalManager.hideBottomSheet(handle);
  }

  /** Opens a machine: its door is open, or will stay shut, when this settles. */
  async hold(request: HoldRequest): Promise<HoldOutcome> {
    const hold = new MachineHold(request, this.sources, this.ended.signal);
    const balance = request.methods.find(({ cardId }) => cardId);
    const wayToTopUp = await this.findTopUp(balance?.cardId);
    let hasLeftToTopUp = false;
    const topUp = () => {
      hasLeftToTopUp = true;
      wayToTopUp?.();
    };
    const end = await this.await(hold, async () => {
      await openMachineSheet(hold, wayToTopUp && topUp, this.sources.eventEmitter);
      return hold.leave();
    });
    if (!end?.isOpen) return hasLeftToTopUp ? 'topUp' : 'cancelled';
    if (end.isLate) {
      void showDialog({
        title: translate('machine.success.doorUnlocked'),
        message: translate('machine.success.takeWhatYouNeed'),
        buttons: [{ title: translate('buttons.ok') }],
      });
    }
    return 'opened';
  }

  /** Nothing for somebody who has signed out meanwhile. */
  private async await<End>(payment: Payment | MachineHold, work: () => Promise<End>): Promise<End | undefined> {
    const { signal } = this.ended;
    // It may have taken long to make it ready.
    if (signal.aborted) return undefined;
    let signOut = (): void => undefined;
    const signedOut = new Promise<undefined>((resolve) => {
      signOut = () => resolve(undefined);
    });
    signal.addEventListener('abort', signOut);
    this.awaited.add(payment);
    try {
      const end = await Promise.race([work(), signedOut]);
      return signal.aborted ? undefined : end;
    } finally {
      signal.removeEventListener('abort', signOut);
      this.awaited.delete(payment);
    }
  }

  /** The person has thought better of it. They read what became of it where they read of it. */
  private async end({ orderId }: PendingPayment): Promise<void> {
    const { pendingPayments } = this.sources;
    await pendingPayments.end(orderId);
    await pendingPayments.resume();
  }

  /**
   * Whoever wants to pay anew has given up the payment that they have left, now or before a restart, unless that has
   * arrived meanwhile. As long as nobody can say, nothing else is paid for the same.
   */
  private async isFree(request: PaymentRequest): Promise<boolean> {
    const subject = subjectOf(request);
    if (!subject) return true;
    const { openOrders, pendingPayments } = this.sources;
    const left = [...this.awaited].find(
      (payment): payment is Payment => payment instanceof Payment && payment.isLeftFor(subject),
    );
    // Whoever still looks at one goes on with it.
    const findLeft = () => openOrders.findBySubject(subject).filter((note) => !this.isAwaited(note));
    if (!left && findLeft().length === 0) return true;
    if (!requireNetwork() || (await left?.end())) return false;
    const verdicts = await openOrders.giveUp(findLeft());
    await pendingPayments.resume();
    if (verdicts.includes('open')) void showErrorToast(translate('payment.stillProcessing'));
    return verdicts.every((verdict) => verdict === 'cancelled');
  }

  private isAwaited({ orderId }: Pick<PendingPayment, 'orderId'>): boolean {
    return [...this.awaited].some((payment) => payment.isFor(orderId));
  }

  /** The seller's own limits win, one by one. */
  private async findLimits({ context, config }: PaymentRequest): Promise<PaymentLimits | undefined> {
    const { masterId, placeId, country, payerCardId: cardId } = context;
    try {
      const query = { masterId, placeId, country, cardId };
      const { settings } = await this.sources.paymentService.resolvePaymentConfiguration(query);
      return { ...settings.limits, ...config.limits };
    } catch (cause) {
      log.warn('The limits of a payment are unknown', { masterId }, cause);
      return config.limits;
    }
  }

  /** The way to a card that holds a balance, where it can be topped up. */
  private async findTopUp(cardId: string | undefined): Promise<(() => void) | undefined> {
    if (!cardId) return undefined;
    const { cardRepository, cardMasterRepository, eventEmitter } = this.sources;
    const card = await cardRepository.findById(cardId).catch(() => null);
    const master = card && (await cardMasterRepository.findById(card.masterId).catch(() => null));
    if (!master?.widgets.some(({ key }) => key === 'addvalue')) return undefined;
    const params = { cardId, widgetKey: 'addvalue' };
    return () =>
      eventEmitter.emit(Events.NAVIGATION_REQUESTED, { route: 'CardDetail', params, directNav: true }, EMITTER);
  }

  /** Of a payment that was still under way when its sheet closed. */
  private tellOfLate(payment: Payment, { result }: PaymentOutcome): void {
    if (!result) return;
    const pending = payment.describe(result);
    if (result.success && !payment.isAnnounced) {
      const end = { pending, success: true, result, recoverySource: 'unmounted' } as const;
      this.sources.eventEmitter.emit(Events.PAYMENT_RECOVERY_COMPLETED, end, EMITTER);
    } else this.recoveries.tell({ ...factsOf(pending), ...endOf(result, pending) });
  }

  private tellOfCounter({ request: { order }, currency }: Payment, { method, amount }: SelectedPayment): void {
    const { currencySymbol: symbol, currencyPrecision: precision } = method;
    const fulfillment = order.mode === 'orderpay' ? order.payload.order.fulfillment : undefined;
    void showPendingNotice({ amount, currency: { code: currency, symbol, precision }, fulfillment });
  }
}

/** Rows whose pictures come in one after the other are hard to choose among. */
function preloadPictures(methods: readonly PaymentMethod[]): void {
  const links = methods.flatMap(({ icon }) =>
    typeof icon === 'object' && !icon.uri.startsWith('file://') ? [icon] : [],
  );
  preloadImages(links.map((source) => ({ source, cacheProfile: 'immutable', priority: 'high' })));
}

/** A bill has a name of its own, under which the server takes nothing more once it was cancelled. */
function renamed(request: PaymentRequest, openOrders: Pick<OpenOrders, 'isCancelled'>): PaymentRequest {
  const { order } = request;
  return order.mode === 'pay' && order.id && openOrders.isCancelled(order.id)
    ? { ...request, order: { ...order, id: undefined } }
    : request;
}

const factsOf = ({ correlationId, totalPrice, currency, payee }: PendingPayment) => ({
  correlationId,
  totalPrice,
  currency,
  payee,
});

/** Nothing is paid yet where the staff takes the money, or a machine waits for what is taken out. */
function notPaidYet({ method, isHeld }: PendingPayment): Pick<RecoveredPayment, 'label' | 'problem'> {
  if (isHeld) {
    return { label: translate('machine.success.doorUnlocked'), problem: translate('machine.success.takeWhatYouNeed') };
  }
  if (method !== PaymentMethodType.MANUAL) return {};
  return { label: translate('payment.pending.title'), problem: translate('payment.pending.message') };
}

const endOf = ({ success, error }: PaymentResult, pending: PendingPayment) =>
  success
    ? ({ result: 'success', problem: undefined, ...notPaidYet(pending) } as const)
    : ({ result: 'fail', problem: buildErrorMessage(error, translateFromData) } as const);

declare module '@/core/services' {
  interface PartyServices {
    paymentSheet: PaymentSheet;
  }
}
