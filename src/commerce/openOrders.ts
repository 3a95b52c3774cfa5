/**
 * Orders that were sent and whose end nobody has heard of yet. A cut connection and a killed app look the
 * same as an order that never left, so each is noted before it goes out, and nothing new is ordered in its
 * place before the server has said what became of it.
 */
import { AppError, toAppError } from '@/core/errors/appError';
import { ACTION, NETWORK } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { type PaymentState, paymentStateOf } from '@/core/money/paymentState';
import { getField, getText, isObject, objectsIn, type PlainObject, parseJson } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import { delay, isDoneWithin } from '@/core/util/timing';
import { cancelAttempt, type PaymentName } from '@/payments/serverCalls';
import type { KeyValueStore } from '@/platform/keyValue/types';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { RemoteService } from '@/remote/service';
import { isVerdict } from '@/remote/verdict';
import { beganAt, type Line } from './bag/ordered';

/** As much of them as it takes to find them in the bag again. */
export const noteLines = (lines: readonly Line[]): Line[] =>
  lines.map((line) => ({ id: line.id, quantity: line.quantity, begunAt: beganAt(line) }));

export interface OrderNote {
  readonly orderId: string;
  readonly masterId: string;
  readonly personId: string;
  /** As the order names them, where that isn't the person: "guest" for who orders without an account. */
  readonly payerId?: string;
  /** The bag that is ordered; absent for what lies in none, such as a membership. */
  readonly cardId?: string;
  readonly bagName?: string;
  /** What is paid for where it lies in no bag, as `subjectOf` names it. */
  readonly subject?: string;
  readonly checkoutId?: string;
  /** The bag's lines as they are ordered. Older notes don't say: all that were there. */
  readonly items?: readonly Line[];
  readonly total: number;
  readonly currency: string;
  /** To whom the money goes, and how. Never how it is reached: no tokens. */
  readonly payee?: string;
  readonly method?: string;
  /** "card" for a membership; goods without it. */
  readonly type?: string;
  /** Money for a bill, say, and no order: the server has calls of its own for it. */
  readonly isPlainPayment?: boolean;
  /** By which the server knows the payment, once it has answered. */
  readonly payment?: PaymentName;
  /** ISO text. */
  readonly sentAt: string;
  /** Offers that the phone uses up once the order stands. Those of an order that is paid here the server uses up. */
  readonly offerIds?: readonly string[];
  /** The person pays in another app, and may come back by its link. */
  readonly correlationId?: string;
  /** The link said that it is paid: such an order is committed, never cancelled. */
  readonly isSaidToBePaid?: boolean;
}

/** "open": the person may still pay in another app. */
export type Verdict = PaymentState;

const KEY = 'open-orders';
/** Names of bills that were cancelled: the seller asks for them again under the same name, also after a restart. */
const CANCELLED_KEY = 'cancelled-bills';
const CANCELLED_KEPT = 50;
/** As long as somebody looks at a sheet that says "processing". */
const PATIENCE_MS = 30_000;
/** The server ends what is unpaid by then, too. */
const PAYABLE_MS = 30 * 60_000;
const LONGEST_PAUSE_MS = 8000;

const log = logger('OpenOrders');

/** Whether the person pays for it here. Much of what costs something is paid at the counter. */
export const isPayment = ({ total, offerIds }: OrderNote): boolean => total > 0 && !offerIds;

/** An order without a payment stands as soon as the server knows it. */
function endOf(reply: unknown): Verdict {
  const status = getText(reply, 'payment.intent.status') ?? getText(reply, 'status');
  return status === undefined ? 'accepted' : paymentStateOf(status);
}

const isNote = (value: unknown): value is OrderNote =>
  isObject(value) && typeof value.orderId === 'string' && typeof value.masterId === 'string';

interface Wish {
  /** Nobody goes on with the payment: also one that the person could still make elsewhere is ended. */
  readonly isWanted?: boolean;
}

type Finish = (note: OrderNote) => Promise<void>;

interface OrderWatch {
  readonly store: KeyValueStore;
  readonly remoteService: Pick<RemoteService, 'call'>;
  readonly eventEmitter: EventBus;
  readonly personService: { getPerson(): { readonly id: string } | null };
  /** Empties the bag, uses up the offers and tells everybody, when the checkout itself is gone. */
  readonly onAccepted: Finish;
  /** With the reason, where the server has given one. */
  readonly onRefused: (note: OrderNote, cause?: unknown) => void;
}

export class OpenOrders {
  private readonly questions = new SharedRuns<Verdict>();
  private readonly endings = new SharedRuns<void>();
  private readonly followers = new Map<string, Finish>();
  /** Those that somebody sends or pays right now. They find out themselves. */
  private readonly underWay = new Map<string, Promise<unknown>>();
  /** Those of them that nobody looks at any more. */
  private readonly left = new Set<string>();
  /** What became of the others, for whoever asks after somebody else has heard it. */
  private readonly ends = new Map<string, Verdict>();
  /** Those that the person has given up, whoever tells the server first. */
  private readonly givenUp = new Set<string>();
  private readonly waiting = new Set<{ readonly orderId: string; readonly resolve: () => void }>();
  private readonly bought = new Map<string, readonly PlainObject[]>();
  private readonly ended = new AbortController();
  private readonly releases: ReadonlyArray<() => void>;

  constructor(private readonly watch: OrderWatch) {
    const ask = (): void => void this.settleAll();
    this.releases = [Events.NETWORK_ONLINE, Events.APP_FOREGROUNDED].map((event) =>
      watch.eventEmitter.on<string>(event, ask),
    );
  }

  /** Stops asking. The notes stay: they are the phone's memory, and go with the person. */
  dispose(): void {
    this.ended.abort();
    for (const release of this.releases) release();
  }

  get count(): number {
    return this.read().length;
  }

  /** Before the order is sent. An order that can't be noted must not be sent. */
  note(note: OrderNote): void {
    this.write([...this.read().filter(({ orderId }) => orderId !== note.orderId), note]);
  }

  /**
   * Notes an order before `work` sends it. As long as that runs nobody else asks after the order: one that is
   * still on its way looks unknown, one whose payer is at the bank looks unpaid, and both would be cancelled.
   */
  async send<Answer>(note: OrderNote, work: () => Promise<Answer>): Promise<Answer> {
    const { orderId } = note;
    this.note(note);
    const sending = work();
    this.underWay.set(
      orderId,
      sending.catch(() => undefined),
    );
    try {
      return await sending;
    } finally {
      this.underWay.delete(orderId);
      this.left.delete(orderId);
    }
  }

  /**
   * Sends an order that nobody pays here, or that was paid for before. Resolves when the server has accepted it and
   * everything that follows is done, whatever became of the first answer: then there is no reply. Who has a sheet that
   * can be left waits for the end, however long it takes.
   */
  async submit<Reply>(
    note: OrderNote,
    work: () => Promise<Reply>,
    { patienceMs = PATIENCE_MS } = {},
  ): Promise<Reply | undefined> {
    if (!NetworkMonitor.isNetworkAvailable()) throw new AppError({ code: NETWORK.NETWORK_OFFLINE });
    const { orderId } = note;
    return this.send(note, async () => {
      let reply: Reply | undefined;
      try {
        reply = await work();
      } catch (cause) {
        if (isVerdict(cause)) this.refuse(orderId, cause);
        else if ((await this.verdictOn(orderId, patienceMs)) === 'accepted') return undefined;
        throw cause;
      }
      // Money that is still to be confirmed is asked about, and goes back when nobody does.
      if (note.isPlainPayment && endOf(reply) === 'open') this.amend(orderId, { correlationId: orderId });
      else await this.accept(orderId);
      return reply;
    });
  }

  /** The person has closed the sheet of an order that is on its way. */
  leave(orderId: string): void {
    if (this.underWay.has(orderId)) this.left.add(orderId);
  }

  /** Resolves once its end is known, whoever has heard of it. */
  untilSettled(orderId: string): Promise<void> {
    return new Promise((resolve) => {
      if (this.find(orderId)) this.waiting.add({ orderId, resolve });
      else resolve();
    });
  }

  amend(orderId: string, changes: Partial<OrderNote>): void {
    this.write(this.read().map((note) => (note.orderId === orderId ? { ...note, ...changes } : note)));
  }

  find(orderId: string): OrderNote | undefined {
    return this.read().find((note) => note.orderId === orderId);
  }

  /** Without a name any bag of the card. */
  findByBag(cardId: string, bagName?: string): readonly OrderNote[] {
    return this.read().filter((note) => note.cardId === cardId && (!bagName || note.bagName === bagName));
  }

  findBySubject(subject: string): readonly OrderNote[] {
    return this.read().filter((note) => note.subject === subject);
  }

  findByCheckout(checkoutId: string): OrderNote | undefined {
    return this.read().find((note) => note.checkoutId === checkoutId);
  }

  /** As long as a checkout lives, it finishes its order itself. */
  follow(checkoutId: string, finish: Finish): void {
    this.followers.set(checkoutId, finish);
  }

  unfollow(checkoutId: string): void {
    this.followers.delete(checkoutId);
  }

  /** The server has accepted it: what follows happens once for each order, whoever hears of it first. */
  accept(orderId: string): Promise<void> {
    return this.endings.run(orderId, async () => {
      const note = this.find(orderId);
      if (!note || this.ended.signal.aborted) return;
      this.ends.set(orderId, 'accepted');
      const finish = this.followers.get(note.checkoutId ?? '') ?? this.watch.onAccepted;
      await finish(note);
      this.tell(note, translate('bag.orderSent'), 'success');
      this.forget(orderId);
    });
  }

  /** The server has refused it: nothing was ordered. */
  refuse(orderId: string, cause?: unknown): void {
    const note = this.find(orderId);
    if (note) this.ends.set(orderId, 'cancelled');
    if (note?.isPlainPayment && !this.ended.signal.aborted) {
      const names = [...this.cancelledBills, orderId].slice(-CANCELLED_KEPT);
      this.watch.store.set(CANCELLED_KEY, JSON.stringify(names));
    }
    this.forget(orderId);
    if (!note) return;
    this.tell(note, cause ? errMessage(cause) : translate('bag.checkoutFailed'), 'error');
    this.watch.onRefused(note, cause);
  }

  /** Of a payment a sheet tells, also after a restart. The others end in silence when nobody looks at them. */
  private tell({ orderId, offerIds }: OrderNote, message: string, type: 'success' | 'error'): void {
    const isSeen = this.underWay.has(orderId) && !this.left.has(orderId);
    if (!offerIds || isSeen || this.ended.signal.aborted) return;
    this.watch.eventEmitter.emit(Events.UI_TOAST_SHOW, { message, type }, 'OpenOrders');
  }

  /**
   * Asks what became of an order, and cancels one that is not paid. Fails when the server doesn't answer.
   * Who wants the bag back also ends a payment in another app.
   */
  settle(orderId: string, { isWanted = false }: Wish = {}): Promise<Verdict> {
    if (isWanted) this.givenUp.add(orderId);
    return this.questions.run(`${orderId}:${isWanted}`, () => this.ask(orderId, isWanted));
  }

  /**
   * Whoever wants to pay anew has given up what they have left open: it is ended, and they read that it took nothing.
   * What has been paid by now stands. "open" is what the server can't be asked about.
   */
  async giveUp(notes: readonly OrderNote[]): Promise<readonly Verdict[]> {
    const verdicts: Verdict[] = [];
    for (const note of notes) {
      const verdict = await this.settle(note.orderId, { isWanted: true }).catch(() => 'open' as const);
      verdicts.push(verdict);
      if (verdict !== 'cancelled' || !isPayment(note)) continue;
      const toast = { message: translate('bag.paymentCancelled'), type: 'info' } as const;
      this.watch.eventEmitter.emit(Events.UI_TOAST_SHOW, toast, 'OpenOrders');
    }
    return verdicts;
  }

  /** The server refuses whatever else comes under its name. */
  isCancelled(orderId: string): boolean {
    return this.ends.get(orderId) === 'cancelled' || this.cancelledBills.includes(orderId);
  }

  private get cancelledBills(): readonly unknown[] {
    const names = parseJson(this.watch.store.getString(CANCELLED_KEY));
    return Array.isArray(names) ? names : [];
  }

  /** Asks until the server answers, but no longer than somebody can be expected to wait. */
  async settleWithin(orderId: string, patienceMs: number, wish: Wish = {}): Promise<Verdict> {
    const until = Date.now() + patienceMs;
    for (let pause = 1000; ; pause = Math.min(pause * 2, LONGEST_PAUSE_MS)) {
      try {
        return await this.settle(orderId, wish);
      } catch (cause) {
        if (this.ended.signal.aborted || Date.now() + pause > until) throw cause;
        await delay(pause, this.ended.signal);
      }
    }
  }

  /**
   * At the start, when the network is back and when the person is. What can't be asked now is asked then. Whoever
   * has patience, such as a sign-out, also waits for those that are under way.
   */
  async settleAll({ patienceMs = 0, ...wish }: Wish & { readonly patienceMs?: number } = {}): Promise<void> {
    for (const { orderId } of this.read()) {
      const sending = this.underWay.get(orderId);
      if (sending && patienceMs === 0) continue;
      // Somebody at their bank can take minutes.
      if (sending) await isDoneWithin(patienceMs, sending);
      try {
        await this.settleWithin(orderId, patienceMs, wish);
      } catch (cause) {
        log.info('An order’s end is not known yet', { orderId, code: toAppError(cause).code });
      }
    }
  }

  private async verdictOn(orderId: string, patienceMs: number): Promise<Verdict> {
    const verdict = await this.settleWithin(orderId, patienceMs).catch(() => 'open' as const);
    if (verdict !== 'open') return verdict;
    throw new AppError({ code: ACTION.ACTION_PROCESSING, message: 'Nobody knows yet what became of the order' });
  }

  /** The rows that came with the news of its end: a card that was bought has to be welcomed, also after a restart. */
  rowsOf(orderId: string): readonly PlainObject[] {
    return this.bought.get(orderId) ?? [];
  }

  /** Whether the person has ended it here, to pay otherwise or to have their bag back: to them that is no failure. */
  isGivenUp(orderId: string): boolean {
    const isOfEarlierStart = !this.find(orderId) && !this.ends.has(orderId);
    return this.givenUp.has(orderId) || isOfEarlierStart;
  }

  private async ask(orderId: string, isWanted: boolean): Promise<Verdict> {
    const note = this.find(orderId);
    if (!note) return this.ends.get(orderId) ?? 'cancelled';
    const verdict = await this.statusOf(note);
    if (this.ended.signal.aborted)
      throw new AppError({ code: NETWORK.NETWORK_TIMEOUT, message: 'Nobody waits any more' });
    if (verdict === 'accepted') await this.accept(orderId);
    if (verdict === 'cancelled') this.refuse(orderId);
    const mayBePaid = note.correlationId && Date.now() - Date.parse(note.sentAt) < PAYABLE_MS && !isWanted;
    if (verdict === 'open' && (note.isSaidToBePaid || mayBePaid)) return 'open';
    return verdict === 'open' ? this.cancel(note) : verdict;
  }

  /** An order of which the server knows nothing may still be on its way. */
  private async statusOf({ masterId, orderId }: OrderNote): Promise<Verdict> {
    try {
      const reply = await this.watch.remoteService.call('Card', 'orderStatus', { masterId, id: orderId });
      this.bought.set(orderId, objectsIn(getField(reply, 'sync', 'list')));
      return endOf(reply);
    } catch (cause) {
      if (isVerdict(cause)) return 'open';
      throw cause;
    }
  }

  /** The server then refuses the order if it arrives after all. */
  private async cancel(note: OrderNote): Promise<Verdict> {
    const { masterId, personId, payerId = personId, orderId, payment, type, isPlainPayment } = note;
    const flowMode = isPlainPayment ? 'pay' : 'orderpay';
    try {
      await cancelAttempt(this.watch.remoteService, { flowMode, masterId, personId: payerId, payment, type, orderId });
    } catch (cause) {
      // Paid in the meantime, most likely.
      if (!isVerdict(cause) || (await this.statusOf(note)) !== 'accepted') throw cause;
      await this.accept(orderId);
      return 'accepted';
    }
    this.refuse(orderId);
    return 'cancelled';
  }

  private forget(orderId: string): void {
    this.write(this.read().filter((note) => note.orderId !== orderId));
    for (const one of this.waiting) {
      if (one.orderId !== orderId) continue;
      this.waiting.delete(one);
      one.resolve();
    }
  }

  /** Another person's are none of this one's business. */
  private read(): OrderNote[] {
    const personId = this.watch.personService.getPerson()?.id;
    const notes = parseJson(this.watch.store.getString(KEY));
    return Array.isArray(notes) ? notes.filter(isNote).filter((note) => note.personId === personId) : [];
  }

  private write(notes: readonly OrderNote[]): void {
    if (this.ended.signal.aborted) return;
    if (notes.length > 0) this.watch.store.set(KEY, JSON.stringify(notes));
    else this.watch.store.delete(KEY);
  }
}
