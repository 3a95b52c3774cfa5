/**
 * Money that is held before a machine opens. What is taken out is charged by the server, so this ends with the open
 * door. Nobody walks away from a hold that may still open one: who leaves all the same ends it first.
 */
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { NETWORK, PAYMENT, PROVIDER, Service } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { delay } from '@/core/util/timing';
import { confirmPerson } from '@/data/secure/confirmPerson';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import type { PaymentMethod } from '../methods';
import type { PaymentService } from '../paymentService';
import type { PendingPayments } from '../pendingPayments';
import { addMethod } from '../selection/addMethod';
import { ShownState } from '../sheet/shownState';
import { toHoldLeg, toHoldOrder } from './order';
import { findHolding, type HoldRequest, missingOn } from './request';

/** "offline" becomes "online" by itself; the person then goes on. */
type HoldPhase = 'choice' | 'asking' | 'holding' | 'open' | 'failed' | 'offline' | 'online' | 'over';

export interface HoldView {
  readonly phase: HoldPhase;
  readonly methods: readonly PaymentMethod[];
  readonly chosen?: PaymentMethod;
  /** The method that is being set up. */
  readonly settingUp?: string;
  /** Why a method could not be added, in the person's words. */
  readonly problem?: string;
  readonly error?: AppError;
  /** The machine takes longer than people stand before a shut door. */
  readonly isSlow?: boolean;
}

export interface HoldSources {
  readonly eventEmitter: EventBus;
  readonly paymentService: Pick<
    PaymentService,
    'processOrderPayment' | 'setupPaymentMethod' | 'getAvailableMethods' | 'renewMethods'
  >;
  readonly pendingPayments: Pick<PendingPayments, 'end' | 'resume'>;
}

/** Whoever stands at the machine has to see what it says. */
const OPEN_MS = 4200;
/** A ring that only flashes up looks like a fault. */
const SHORTEST_RING_MS = 1500;
const STOP_PAUSE_MS = 500;
const PATIENCE_MS = 10_000;

const CONFIRMED: ReadonlySet<string> = new Set([PaymentMethodType.CARD, PaymentMethodType.STOREDVALUE]);
const GIVEN_UP: ReadonlySet<string> = new Set([Service.PAYMENT.PAYMENT_CANCELED, PROVIDER.PROVIDER_USER_CANCELLED]);

const log = logger('MachineHold');

export class MachineHold {
  private readonly state: ShownState<HoldView>;
  private orderId = '';
  private running: Promise<void> = Promise.resolve();
  private isLeft = false;
  private isOpen = false;
  private stopWaiting: () => void = () => undefined;

  constructor(
    readonly request: HoldRequest,
    private readonly sources: HoldSources,
    /** Aborted when the person has signed out. */
    private readonly signal: AbortSignal,
  ) {
    const { methods, amount } = request;
    this.state = new ShownState<HoldView>({ phase: 'choice', methods, chosen: findHolding(methods, amount) });
  }

  get read(): () => HoldView {
    return this.state.read;
  }

  get follow() {
    return this.state.follow;
  }

  /** Not while the door may open at any moment. */
  get mayLeave(): boolean {
    const { phase, isSlow } = this.read();
    return phase !== 'holding' || isSlow === true;
  }

  get hasChoice(): boolean {
    return this.read().methods.length > 1 && !this.request.isFast;
  }

  isFor(orderId: string): boolean {
    return this.orderId === orderId;
  }

  readonly begin = (): void => {
    if (this.request.isFast) void this.authorise();
  };

  readonly choose = (method: PaymentMethod): void => {
    const { phase, settingUp } = this.read();
    if (phase !== 'choice' || settingUp) return;
    if (method.requiresSetup && !NetworkMonitor.isNetworkAvailable()) this.waitForNetwork();
    else if (method.requiresSetup) void this.setUp(method);
    else this.state.change({ chosen: method, problem: undefined });
  };

  /** A second press while it runs does nothing. */
  readonly authorise = async (): Promise<void> => {
    const { phase, chosen, settingUp } = this.read();
    if (phase !== 'choice' || !chosen || settingUp) return;
    if (!NetworkMonitor.isNetworkAvailable()) return this.waitForNetwork();
    this.state.change({ phase: 'asking', problem: undefined });
    const isAgreed = await this.confirm(chosen);
    // Who has left meanwhile has not agreed.
    if (!isAgreed || this.isLeft || this.signal.aborted) return this.state.change({ phase: 'choice' });
    this.state.change({ phase: 'holding' });
    this.running = this.run(chosen);
    await this.running;
  };

  /** Back to the choice, or once more where there is none. */
  readonly retry = (): void => {
    if (!['failed', 'offline', 'online'].includes(this.read().phase)) return;
    this.stopWaiting();
    this.state.change({ phase: 'choice', error: undefined });
    this.begin();
  };

  /** The sheet has closed. Resolves when no door can open any more, or one has. */
  async leave(): Promise<{ readonly isOpen: boolean; readonly isLate: boolean }> {
    this.isLeft = true;
    const isLate = this.read().phase === 'holding';
    if (isLate && !this.request.previewState) await this.stop();
    this.stopWaiting();
    return { isOpen: this.isOpen, isLate };
  }

  private waitForNetwork(): void {
    if (this.request.isFast) {
      const error = new AppError({ code: NETWORK.NETWORK_OFFLINE, source: Source.DEVICE });
      this.state.change({ phase: 'failed', error });
      return;
    }
    this.state.change({ phase: 'offline' });
    this.stopWaiting = this.sources.eventEmitter.on<string>(Events.NETWORK_ONLINE, () => {
      this.stopWaiting();
      if (this.read().phase === 'offline') this.state.change({ phase: 'online' });
    });
  }

  private async confirm({ type }: PaymentMethod): Promise<boolean> {
    if (!this.request.mustConfirm || !CONFIRMED.has(type)) return true;
    return confirmPerson().catch((cause: unknown) => {
      log.warn('Nobody could be asked', {}, cause);
      return false;
    });
  }

  private async setUp(method: PaymentMethod): Promise<void> {
    const { saveMethod } = this.request;
    this.state.change({ settingUp: method.key, problem: undefined });
    let added: PaymentMethod | undefined;
    try {
      const setup = { method, source: 'machine_auth', saveMethod } as const;
      added = await addMethod(setup, this.query, this.sources.paymentService);
    } catch (cause) {
      log.warn('A payment method could not be added', { type: method.type }, cause);
      this.state.change({ problem: translate('payment.setupFailed') });
    }
    this.state.change({ settingUp: undefined });
    if (!added || this.isLeft) return;
    const others = this.read().methods.filter(({ requiresSetup, key }) => !requiresSetup && key !== added.key);
    this.state.change({ methods: [...others, added], chosen: added });
    // Nobody adds a card at a machine for any other reason.
    await this.authorise();
  }

  private async run(method: PaymentMethod): Promise<void> {
    const shown = this.request.isFast ? delay(SHORTEST_RING_MS, this.signal) : undefined;
    const patience = setTimeout(() => this.state.change({ isSlow: true }), PATIENCE_MS);
    const [error] = await Promise.all([this.hold(method), shown]);
    clearTimeout(patience);
    if (this.signal.aborted) return;
    this.state.change({ isSlow: false });
    if (!error) {
      this.isOpen = true;
      this.state.change({ phase: 'open' });
      if (this.request.previewState) return;
      const timer = setTimeout(() => this.state.change({ phase: 'over' }), OPEN_MS);
      this.stopWaiting = () => clearTimeout(timer);
    } else if (GIVEN_UP.has(error.code)) {
      this.state.change({ phase: this.request.isFast ? 'over' : 'choice' });
    } else {
      log.warn('The machine stays shut', { code: error.code, machineId: this.request.machine.id, type: method.type });
      this.state.change({ phase: 'failed', error });
      void this.renewMethods();
    }
  }

  /** What was refused may have been spent elsewhere. */
  private async renewMethods(): Promise<void> {
    const { methods: before, chosen } = this.read();
    const methods = await this.sources.paymentService.renewMethods(before, this.query);
    const current = methods.find(({ key }) => key === chosen?.key);
    if (['failed', 'choice'].includes(this.read().phase)) {
      this.state.change({ methods, chosen: current ?? findHolding(methods, this.request.amount) });
    }
  }

  private get query() {
    const { cardId, personId, placeId, currency } = this.request;
    return { cardId, personId, placeId, currency };
  }

  /** The last machine may have given money back of which the phone hasn't heard yet. */
  private async renewed(method: PaymentMethod): Promise<PaymentMethod> {
    const [current = method] = await this.sources.paymentService.renewMethods([method], this.query);
    return current;
  }

  /** Answers why the door stays shut. */
  private async hold(chosen: PaymentMethod): Promise<AppError | undefined> {
    const { request } = this;
    const { amount: required, currency, masterId } = request;
    const method = missingOn(chosen, required) > 0 ? await this.renewed(chosen) : chosen;
    if (missingOn(method, required) > 0) {
      const details = { balance: method.amount, required, currency };
      return new AppError({ code: Service.PAYMENT.PAYMENT_INSUFFICIENT_FUNDS, source: Source.VALIDATION, details });
    }
    if (request.previewState) return this.preview(request.previewState);
    // Nothing is held for somebody who has left while the server was asked for their balance.
    if (this.isLeft) return new AppError({ code: Service.PAYMENT.PAYMENT_CANCELED });
    const payload = toHoldOrder(request);
    this.orderId = payload.order.id;
    try {
      const { paymentService } = this.sources;
      const result = await paymentService.processOrderPayment(payload, [toHoldLeg(request, method)], masterId);
      if (result.success && (result.status !== 'processing' || (await this.isHeldAfterAll()))) return undefined;
      return toAppError(result.error, { defaultCode: PAYMENT.PAYMENT_PROCESSING_ERROR });
    } catch (cause) {
      return toAppError(cause, { defaultCode: PAYMENT.PAYMENT_PROCESSING_ERROR });
    }
  }

  private async preview({ status, error }: NonNullable<HoldRequest['previewState']>): Promise<AppError | undefined> {
    await delay(SHORTEST_RING_MS, this.signal);
    return status === 'processing' ? new Promise(() => undefined) : error;
  }

  /** Nobody waits at a machine for their bank: what is open is ended, and no door opens behind their back. */
  private async isHeldAfterAll(): Promise<boolean> {
    const { pendingPayments } = this.sources;
    const end = await pendingPayments.end(this.orderId);
    await pendingPayments.resume();
    return end === 'accepted';
  }

  /** An order that has not been sent yet can't be ended, so this goes on until the run has heard of its end. */
  private async stop(): Promise<void> {
    let isOver = false;
    const over = this.running.then(() => {
      isOver = true;
    });
    while (!isOver && !this.signal.aborted) {
      if (this.orderId)
        await Promise.race([over, this.sources.pendingPayments.end(this.orderId).catch(() => undefined)]);
      await Promise.race([over, delay(STOP_PAUSE_MS, this.signal)]);
    }
  }
}
