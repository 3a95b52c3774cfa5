/**
 * Payments that the phone still has to finish: the person pays in another app, or has paid and the server hasn't
 * heard it yet. Each is noted, so that a killed app or a dead network loses none. Nothing in a note lets anybody pay.
 */
import type { OpenOrders } from '@/commerce/openOrders';
import { AppError, Source, toAppError } from '@/core/errors/appError';
import { NETWORK, PAYMENT, Service } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { cacheStorage } from '@/core/storage/stores';
import { getField, getText, isObject, objectsIn, type PlainObject, parseJson } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import { delay, isDoneWithin } from '@/core/util/timing';
import type { KeyValueStore } from '@/platform/keyValue/types';
import type { RemoteService } from '@/remote/service';
import { isVerdictOnEarlier } from '@/remote/verdict';
import type { PaymentReturn } from './events';
import type { PaymentResult } from './payment';
import { getReturnURL, isRedirectMethod } from './redirects';
import { commitPayment } from './serverCalls';
import { forgetHolds } from './stripe/holds';

export interface PendingPayment {
  readonly correlationId: string;
  /** At the server. */
  readonly paymentId: string;
  readonly orderId: string;
  readonly method: string;
  readonly provider: string;
  readonly masterId: string;
  readonly personId: string;
  /** As the order names them, where that isn't the person: "guest" for who orders without an account. */
  readonly payerId?: string;
  readonly isOrderPayment: boolean;
  /** "card" for a membership, else "product". */
  readonly type: string;
  /** What a sheet shows of it. */
  readonly totalPrice: number;
  readonly currency: string;
  readonly payee?: string;
  /** Milliseconds. */
  readonly createdAt: number;
  /** The wallet, the bank or the link said so. Such a payment is committed, however long it takes. */
  readonly isPaid?: boolean;
  /** A machine's: it charges what is taken out. */
  readonly isHeld?: boolean;
  /** A balance that is sent to somebody is no order: what became of it only the same call says. */
  readonly transfer?: PlainObject;
}

const PREFIX = 'pending_redirect:';
/** How long somebody may take in another app while a sheet waits. */
const PATIENCE_MS = 300_000;
/** Back from another app, the phone has no connection for a moment. */
const NETWORK_PAUSE_MS = 500;
/** After a restart people see first what is being finished. */
const RESTART_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 15_000;
/** Longer, and people are told that it is being looked into. */
const ANSWER_MS = 3000;
/** Between two questions for which nobody waits. */
const LONGEST_QUIET_MS = 60_000;
/** As long as servers surely know the key of a call. After that the same transfer could be a second one. */
const REPEATABLE_MS = 12 * 3_600_000;

const TEXTS = ['correlationId', 'paymentId', 'orderId', 'method', 'provider', 'masterId', 'personId'];
const isPending = (value: unknown): value is PendingPayment =>
  isObject(value) && TEXTS.every((name) => typeof value[name] === 'string');

const log = logger('PendingPayments');

/** "open": the person hasn't come back, and may still pay. */
export type Return = 'paid' | 'open';

interface Wait {
  readonly paid: (claim: Return) => void;
  readonly refused: (reason: AppError) => void;
  readonly timer: ReturnType<typeof setTimeout>;
}

/** Resolves when the person has left it, or at the signal. */
export type PaymentPage = (signal: AbortSignal) => Promise<unknown>;

interface Sources {
  readonly eventEmitter: EventBus;
  readonly remoteService: Pick<RemoteService, 'call'>;
  readonly openOrders: Pick<OpenOrders, 'accept' | 'amend' | 'isGivenUp' | 'rowsOf' | 'settle'>;
  readonly personService: { getPerson(): { readonly id: string } | null };
}

/** In the words of whoever wrote the link. */
function refusalOf({ error = 'Payment failed', paymentId }: PaymentReturn): AppError {
  const reason = error.toLowerCase();
  const { PAYMENT_CANCELED, PAYMENT_FAILED } = Service.PAYMENT;
  const failed = reason.includes('declin') ? PAYMENT_FAILED : PAYMENT.PAYMENT_PROCESSING_ERROR;
  const code = reason.includes('cancel') ? PAYMENT_CANCELED : failed;
  return new AppError({ code, source: Source.SDK, details: { paymentId, reason: error } });
}

/** Another phone has paid, say, or it was too late: nobody may read that they have cancelled it themselves. */
function endedElsewhere(cause: unknown): unknown {
  if (!AppError.is(cause, Service.PAYMENT.PAYMENT_CANCELED)) return cause;
  const { statusCode, source } = cause;
  return new AppError({ code: Service.PAYMENT.PAYMENT_FAILED, statusCode, source, cause });
}

export class PendingPayments {
  /** By correlation id, those that somebody in this process finishes. */
  private readonly inHand = new Map<string, Wait | undefined>();
  /** By order, where people pay. The address lets anybody pay, so it is written down nowhere. */
  private readonly pages = new Map<string, { readonly show: () => void; readonly closing: AbortController }>();
  /** What people have read of those that an earlier start has left. */
  private readonly told = new Map<string, 'open' | 'unknown'>();
  /** Those of which the server says that they wait for the person. */
  private readonly unpaid = new Set<string>();
  private readonly commits = new SharedRuns<PlainObject[]>();
  private readonly recoveries = new SharedRuns<void>();
  private readonly ended = new AbortController();
  private readonly releases: ReadonlyArray<() => void>;

  constructor(
    private readonly sources: Sources,
    private readonly store: KeyValueStore = cacheStorage,
  ) {
    const { eventEmitter: bus } = sources;
    const resume = (): void => void this.resume();
    this.releases = [
      bus.on(Events.PAYMENT_REDIRECT_RECEIVED, this.welcome),
      bus.on<string>(Events.NETWORK_ONLINE, resume),
      bus.on<string>(Events.APP_FOREGROUNDED, resume),
    ];
  }

  /** The notes stay, and are taken up at the next start. */
  dispose(): void {
    this.ended.abort();
    for (const release of this.releases) release();
    for (const orderId of this.pages.keys()) this.closePage(orderId);
    const reason = new AppError({ code: Service.PAYMENT.PAYMENT_CANCELED, message: 'Nobody waits any more' });
    for (const [correlationId, wait] of this.inHand) {
      if (wait) this.stopWaiting(correlationId, wait);
      wait?.refused(reason);
    }
  }

  /** Whoever takes a payment finishes it, and lets go of it in the end. */
  take({ correlationId, method, provider }: PendingPayment): void {
    if (this.inHand.has(correlationId)) {
      throw new AppError({ code: PAYMENT.PAYMENT_INVALID_STATE, details: { method, provider } });
    }
    this.inHand.set(correlationId, undefined);
  }

  letGo(pending: PendingPayment): void {
    const { correlationId } = pending;
    clearTimeout(this.inHand.get(correlationId)?.timer);
    this.inHand.delete(correlationId);
    // Left open, it may have been paid while nobody listened.
    void this.recover(pending);
  }

  /**
   * Notes a payment as long as `work` waits for the server. Should the app end before the answer, its next start
   * tells what became of it.
   */
  async during<Answer>(pending: PendingPayment, work: () => Promise<Answer>): Promise<Answer> {
    const { correlationId } = pending;
    this.take(pending);
    this.write(pending);
    try {
      return await work();
    } finally {
      this.inHand.delete(correlationId);
      if (!this.ended.signal.aborted) this.store.delete(PREFIX + correlationId);
    }
  }

  /** The person may pay for a while yet: the order is only asked about. */
  keep(pending: PendingPayment): void {
    const { orderId, correlationId } = pending;
    this.write(pending);
    this.sources.openOrders.amend(orderId, { correlationId });
  }

  /** Until a link brings the person back. Fails with what it says, unless it says "paid". */
  waitForReturn(pending: PendingPayment, page?: PaymentPage): Promise<Return> {
    const { correlationId, paymentId, orderId, method, provider } = pending;
    this.keep(pending);
    if (page) {
      const closing = new AbortController();
      // Who closes it may have paid by then.
      const show = () =>
        void page(closing.signal).then(
          () => this.recover(pending),
          () => undefined,
        );
      this.pages.set(orderId, { show, closing });
    }
    const back = new Promise<Return>((paid, refused) => {
      const timer = setTimeout(() => paid('open'), PATIENCE_MS);
      this.inHand.set(correlationId, { paid, refused, timer });
    });
    // Somebody else may have said before how it ended.
    back.catch(() => undefined);
    if (isRedirectMethod(method)) {
      const returnURL = getReturnURL(method);
      this.publish(Events.PAYMENT_REDIRECT_REQUIRED, { method, provider, correlationId, paymentId, returnURL });
    }
    return back;
  }

  /** Takes the person to where they pay once more, as long as they can pay there. */
  findPage(orderId: string): (() => void) | undefined {
    return this.pages.get(orderId)?.show;
  }

  private closePage(orderId: string): void {
    this.pages.get(orderId)?.closing.abort();
    this.pages.delete(orderId);
  }

  /** Tells the server that the person has paid, until it answers. Yields the rows of the reply. Fails when refused. */
  commit(pending: PendingPayment): Promise<PlainObject[]> {
    return this.commits.run(pending.correlationId, async () => {
      const { orderId, correlationId } = pending;
      const { openOrders } = this.sources;
      this.write({ ...pending, isPaid: true });
      openOrders.amend(orderId, { correlationId, isSaidToBePaid: true });
      let reply: unknown;
      try {
        reply = await this.untilDecided(() => this.send(pending));
      } catch (cause) {
        if (this.ended.signal.aborted) throw cause;
        this.forget(pending);
        openOrders.amend(orderId, { isSaidToBePaid: false });
        throw openOrders.isGivenUp(orderId) ? cause : endedElsewhere(cause);
      }
      this.forget(pending);
      await this.accept(orderId);
      return objectsIn(getField(reply, 'sync', 'list'));
    });
  }

  /** Empties the bag of an order and tells everybody. The money is paid, whatever goes wrong with that. */
  async accept(orderId: string): Promise<void> {
    try {
      await this.sources.openOrders.accept(orderId);
    } catch (cause) {
      log.warn('What follows a paid order has failed', { orderId }, cause);
    }
  }

  /** Ends an order that was not paid, and tells what has become of it: it may have been paid after all. */
  async end(orderId: string): Promise<'accepted' | 'cancelled'> {
    for (let pause = 1000; ; pause = Math.min(pause * 2, LONGEST_PAUSE_MS)) {
      try {
        const verdict = await this.sources.openOrders.settle(orderId, { isWanted: true });
        if (verdict !== 'open') return verdict;
      } catch (cause) {
        if (this.ended.signal.aborted) throw cause;
      }
      await this.pause(pause);
    }
  }

  forget({ correlationId, orderId }: PendingPayment): void {
    this.store.delete(PREFIX + correlationId);
    this.closePage(orderId);
  }

  /** When the network is back and when the person is, who may come back by the app's icon. */
  async resume(): Promise<void> {
    await Promise.all(this.readAll().map((pending) => this.recover(pending)));
  }

  /** At the start: tells of each payment that an earlier one has left, and asks until its end is known. */
  followLeft(): void {
    for (const pending of this.readAll()) void this.followUp(pending);
  }

  private async followUp({ correlationId }: PendingPayment): Promise<void> {
    for (let pause = 2000; ; pause = Math.min(pause * 2, LONGEST_QUIET_MS)) {
      const left = this.read(correlationId);
      if (!left || this.inHand.has(correlationId) || this.ended.signal.aborted) return;
      const question = this.recover(left);
      await isDoneWithin(ANSWER_MS, question);
      this.tellOfOpen(correlationId);
      await question;
      if (this.read(correlationId)) await this.pause(pause);
    }
  }

  private tellOfOpen(correlationId: string): void {
    const left = this.read(correlationId);
    const state = this.unpaid.has(correlationId) ? 'open' : 'unknown';
    if (!left || this.told.get(correlationId) === state || this.ended.signal.aborted) return;
    this.told.set(correlationId, state);
    this.publish(Events.PAYMENT_RECOVERY_STARTED, { pending: left, left: state });
  }

  private readonly welcome = async (claim: PaymentReturn): Promise<void> => {
    const { correlationId, success } = claim;
    const pending = this.read(correlationId);
    const wait = this.inHand.get(correlationId);
    if (!pending || (this.inHand.has(correlationId) && !wait)) return;
    this.closePage(pending.orderId);
    // A second link for the same payment finds nobody waiting.
    if (wait) this.stopWaiting(correlationId, wait);
    if (success) this.write({ ...pending, isPaid: true });
    this.publish(Events.PAYMENT_RECOVERY_STARTED, { pending });
    await delay(wait ? NETWORK_PAUSE_MS : RESTART_PAUSE_MS, this.ended.signal);
    if (!wait) {
      // A question that was asked before the link came would answer for this one.
      await this.recover(pending);
      await this.recover(pending, { isBack: true });
    } else if (success) wait.paid('paid');
    else wait.refused(refusalOf(claim));
  };

  private stopWaiting(correlationId: string, { timer }: Wait): void {
    clearTimeout(timer);
    this.inHand.set(correlationId, undefined);
  }

  private recover({ correlationId }: PendingPayment, { isBack = false } = {}): Promise<void> {
    return this.recoveries.run(correlationId, async () => {
      const pending = this.read(correlationId);
      if (!pending || this.ended.signal.aborted) return;
      try {
        if (this.inHand.has(correlationId)) await this.ask(pending, this.inHand.get(correlationId));
        else if (pending.transfer) await this.repeat(pending, pending.transfer);
        else if (pending.isPaid) await this.finish(pending);
        else await this.lookInto(pending, isBack);
      } catch (cause) {
        log.info('A payment’s end is not known yet', { correlationId, code: toAppError(cause).code });
      }
    });
  }

  /** The person is back without the link, by the app's icon. */
  private async ask({ orderId }: PendingPayment, wait: Wait | undefined): Promise<void> {
    if (!wait) return;
    const verdict = await this.sources.openOrders.settle(orderId);
    if (verdict === 'accepted') wait.paid('paid');
    if (verdict === 'cancelled') wait.refused(new AppError({ code: Service.PAYMENT.PAYMENT_CANCELED }));
  }

  /** The server knows it again, and answers what it did the first time. */
  private async repeat(pending: PendingPayment, transfer: PlainObject): Promise<void> {
    if (Date.now() - pending.createdAt > REPEATABLE_MS) return this.forget(pending);
    try {
      const idempotencyKey = getText(transfer, 'idempotencyKey');
      await this.sources.remoteService.call('Cards', 'paySend', transfer, { idempotencyKey, isConfirmed: true });
      this.complete(pending, 'accepted');
    } catch (cause) {
      if (!isVerdictOnEarlier(cause)) throw cause;
      this.complete(pending, 'cancelled', [], toAppError(cause));
    }
  }

  private async finish(pending: PendingPayment): Promise<void> {
    try {
      this.complete(pending, 'accepted', await this.commit(pending));
    } catch (cause) {
      if (!isVerdictOnEarlier(cause)) throw cause;
      this.complete(pending, await this.end(pending.orderId), [], toAppError(cause));
    }
  }

  /** Also after a link that says "failed": the person may have tried again in the wallet. */
  private async lookInto(pending: PendingPayment, isBack: boolean): Promise<void> {
    const { orderId } = pending;
    const { openOrders } = this.sources;
    const { PAYMENT_CANCELED } = Service.PAYMENT;
    const reason = openOrders.isGivenUp(orderId) ? new AppError({ code: PAYMENT_CANCELED }) : undefined;
    const verdict = await (isBack ? this.end(orderId) : openOrders.settle(orderId));
    if (verdict === 'open') this.unpaid.add(pending.correlationId);
    else this.complete(pending, verdict, openOrders.rowsOf(orderId), reason);
  }

  private complete(
    pending: PendingPayment,
    verdict: 'accepted' | 'cancelled',
    syncData: readonly PlainObject[] = [],
    { code, message } = new AppError({ code: Service.PAYMENT.PAYMENT_FAILED, message: 'Payment failed' }),
  ): void {
    this.forget(pending);
    const { paymentId: transactionId, method, provider } = pending;
    const success = verdict === 'accepted';
    const result: PaymentResult = {
      success,
      status: success ? 'completed' : 'failed',
      transactionStatus: success ? 'captured' : 'failed',
      transactionId,
      details: { method, provider },
      ...(success ? { syncData } : { error: { code, message } }),
    };
    const facts = { pending, success, result, recoverySource: 'fallback' } as const;
    this.publish(Events.PAYMENT_RECOVERY_COMPLETED, facts);
  }

  private send({ masterId, payerId, isOrderPayment, ...pending }: PendingPayment): Promise<unknown> {
    const { provider, method, paymentId, type } = pending;
    const payment = { provider, method, intent: { id: paymentId } };
    const personId = payerId ?? pending.personId;
    return commitPayment(this.sources.remoteService, {
      masterId,
      personId,
      payment,
      ...(isOrderPayment && { type }),
    });
  }

  private async untilDecided<Answer>(work: () => Promise<Answer>): Promise<Answer> {
    const { signal } = this.ended;
    for (let pause = 1000; ; pause = Math.min(pause * 2, LONGEST_PAUSE_MS)) {
      try {
        return await work();
      } catch (cause) {
        if (isVerdictOnEarlier(cause) || signal.aborted) throw cause;
        await this.pause(pause);
        if (signal.aborted) throw new AppError({ code: NETWORK.NETWORK_TIMEOUT, cause });
      }
    }
  }

  /** Shorter when the network comes back. */
  private async pause(ms: number): Promise<void> {
    const early = new AbortController();
    const wake = (): void => early.abort();
    const stop = this.sources.eventEmitter.on<string>(Events.NETWORK_ONLINE, wake);
    this.ended.signal.addEventListener('abort', wake);
    await delay(ms, early.signal);
    this.ended.signal.removeEventListener('abort', wake);
    stop();
  }

  private read(correlationId: string): PendingPayment | undefined {
    const pending = parseJson(this.store.getString(PREFIX + correlationId));
    // Another person's are none of this one's business.
    const isOwn = isPending(pending) && pending.personId === this.sources.personService.getPerson()?.id;
    return isOwn ? pending : undefined;
  }

  private readAll(): PendingPayment[] {
    const keys = this.store.getAllKeys().filter((key) => key.startsWith(PREFIX));
    return keys.flatMap((key) => this.read(key.slice(PREFIX.length)) ?? []);
  }

  /** The only note of its order: what is known of a payment grows while it runs. */
  private write(pending: PendingPayment): void {
    if (this.ended.signal.aborted) return;
    for (const { orderId, correlationId } of this.readAll())
      if (orderId === pending.orderId) this.store.delete(PREFIX + correlationId);
    this.store.set(PREFIX + pending.correlationId, JSON.stringify(pending));
  }

  private publish<Event extends string>(event: Event, data: Parameters<EventBus['emit']>[1]): void {
    this.sources.eventEmitter.emit<string>(event, data, 'PendingPayments');
  }
}

/** The next person's app must not finish what this one has begun. */
export function forgetPendingPayments(): void {
  for (const key of cacheStorage.getAllKeys()) if (key.startsWith(PREFIX)) cacheStorage.delete(key);
  forgetHolds();
}

declare module '@/core/services' {
  interface PartyServices {
    pendingPayments: PendingPayments;
  }
}
