/**
 * What somebody pays with, and how much of it: vouchers and balances pay parts of the total, one other method pays
 * whatever they leave. A change that the limits forbid answers the same choice again.
 */
import { roundToCurrency } from '@/core/money/money';
import type { PaymentLimits, PaymentMethod } from '../methods';
import type { SelectedPayment } from '../request';
import { resolveConstraints } from './amounts';

export interface Terms {
  /** Major units, as all amounts here. */
  readonly total: number;
  /** The code. */
  readonly currency: string;
  readonly limits?: PaymentLimits;
}

const MOST_PARTS = 9;

/** What is spent whole is a part as well: it seldom is just as much as something costs. */
export const isPart = (method: PaymentMethod): boolean => method.isPart || method.singleUse === true;
export const isAdjustable = (method: PaymentMethod): boolean => method.isPart && !method.singleUse;

/** How much of a balance can be paid with, and in which steps. 0 stands for an open amount. */
export const constraintsOf = ({ amount, min, max = Infinity, increment }: PaymentMethod) =>
  resolveConstraints({ methodMin: min, methodMax: Math.min(amount || Infinity, max), methodIncrement: increment });

export class PaymentChoice {
  constructor(
    readonly terms: Terms,
    readonly parts: readonly SelectedPayment[] = [],
    /** Pays the rest, as long as there is one. */
    readonly main?: PaymentMethod,
  ) {}

  /** What is collected at least, which can be more than something costs. What is free stays free. */
  get total(): number {
    const { total, limits } = this.terms;
    return total > 0 ? Math.max(total, limits?.min ?? 0) : 0;
  }

  /** What vouchers and balances leave to pay. */
  get rest(): number {
    return Math.max(0, this.round(this.total - this.covered));
  }

  get payments(): readonly SelectedPayment[] {
    const { main, rest, parts } = this;
    return main && rest > 0 ? [...parts, { method: main, amount: Math.max(rest, this.leastOfMain(main)) }] : parts;
  }

  /** What is lost of vouchers that can be used only once. */
  get waste(): number {
    const isWasteful = this.parts.some(({ method }) => method.singleUse);
    return isWasteful ? Math.max(0, this.round(this.covered - this.total)) : 0;
  }

  /** What the person pays in the end, as the button says it. */
  get due(): number {
    return Math.max(this.total, this.round(this.sum(this.payments) - this.waste));
  }

  get isReady(): boolean {
    return this.total === 0 || (this.payments.length > 0 && this.round(this.sum(this.payments) - this.total) >= 0);
  }

  find(key: string): SelectedPayment | undefined {
    return this.payments.find(({ method }) => method.key === key);
  }

  select(method: PaymentMethod): PaymentChoice {
    return isPart(method) ? this.selectPart(method) : this.selectMain(method);
  }

  /** Also a balance that takes more at least than is left to pay: another one then gives it room. */
  selectMethodSmart(method: PaymentMethod): PaymentChoice {
    const next = this.select(method);
    const { min = 0 } = method;
    const missing = this.round(min - this.rest);
    const donor = this.parts.find((part) => isAdjustable(part.method));
    if (next !== this || !isAdjustable(method) || this.find(method.key) || this.isAtMethodLimit) return next;
    if (!donor || missing <= 0 || min > constraintsOf(method).max || min > this.round(this.room(method) + missing))
      return this;
    const left = this.round(donor.amount - missing);
    if (left < constraintsOf(donor.method).min) return this;
    const parts = this.parts.map((part) => (part === donor ? { ...part, amount: left } : part));
    return this.with([...parts, { method, amount: min }], this.main);
  }

  /** No further balance or voucher can take part. */
  get isAtMethodLimit(): boolean {
    return this.parts.length >= (this.terms.limits?.maxMethods ?? MOST_PARTS);
  }

  remove(key: string): PaymentChoice {
    const parts = this.parts.filter(({ method }) => method.key !== key);
    return this.with(parts, this.main?.key === key ? undefined : this.main).settled() ?? this.with(parts);
  }

  /** Takes more or less of a balance; the rest follows. */
  adjust(key: string, delta: number): PaymentChoice {
    const part = this.parts.find(({ method }) => method.key === key);
    if (!part || !isAdjustable(part.method)) return this;
    const others = this.with(this.parts.filter((other) => other !== part));
    const { min, max } = constraintsOf(part.method);
    const most = Math.min(max, others.room(part.method), others.rest);
    const take = (amount: number) => this.withAmount(part, this.round(amount));
    const wanted = Math.max(Math.min(part.amount + delta, most), Math.min(min, most));
    if (this.round(wanted - part.amount) === 0) return this;
    const next = take(wanted);
    if (next.lackOfMain <= this.lackOfMain) return next;
    // Nobody takes the few cents that are left: the balance pays them, too, or stays as it was.
    return delta > 0 && most >= others.rest ? take(others.rest) : this;
  }

  /** As the sheet opens: vouchers that end soonest first, none of which is wasted. */
  withVouchers(methods: readonly PaymentMethod[]): PaymentChoice {
    const vouchers = methods.filter(({ type, requiresSetup }) => type === 'voucher' && !requiresSetup);
    return [...vouchers].sort(comparePaymentMethods()).reduce<PaymentChoice>((choice, voucher) => {
      const isTooMuch = choice.rest === 0 || (voucher.singleUse && voucher.amount > choice.rest);
      return isTooMuch ? choice : choice.select(voucher);
    }, this);
  }

  private selectMain(method: PaymentMethod): PaymentChoice {
    // Everything is covered by vouchers and balances. A single one is replaced by the chosen method, several stay.
    if (this.rest === 0) return this.parts.length === 1 ? this.with([], method) : this;
    const next = this.with(this.parts, method);
    if (next.lackOfMain === 0) return next;
    const vouchers = this.parts.filter((part) => part.method.singleUse);
    return (vouchers.length > 0 && next.settled()) || this.with(vouchers, method);
  }

  private selectPart(method: PaymentMethod): PaymentChoice {
    const isTaken = this.parts.some((part) => part.method.key === method.key);
    if (isTaken || (this.rest === 0 && this.parts.length > 1)) return this;
    const others = this.with(this.rest === 0 ? [] : this.parts);
    const amount = others.shareOf(method);
    if (amount === undefined || others.isAtMethodLimit) return this;
    const next = this.with([...others.parts, { method, amount }], this.main).spared();
    return next.settled() ?? this.with(next.parts);
  }

  /** Undefined where the method can't take part. */
  private shareOf(method: PaymentMethod): number | undefined {
    const room = this.room(method);
    if (method.singleUse) return method.amount > 0 && method.amount <= room ? method.amount : undefined;
    const { min, max } = constraintsOf(method);
    const share = this.round(Math.min(max, room, this.rest));
    const least = method.min ?? Math.min(min, this.rest);
    return share > 0 && share >= least ? share : undefined;
  }

  /** What vouchers and balances may cover together, less what they do. */
  private room(method: PaymentMethod): number {
    const [first] = this.parts;
    const most = Math.min((first?.method ?? method).max ?? Infinity, this.terms.limits?.max ?? Infinity);
    return this.round(most - this.covered);
  }

  private get lastBalance(): SelectedPayment | undefined {
    return this.parts.filter(({ method }) => isAdjustable(method)).at(-1);
  }

  /** A voucher is spent whole: balances beside it pay no more than it leaves. */
  private spared(): PaymentChoice {
    const excess = this.round(this.covered - this.total);
    const { lastBalance: last } = this;
    if (excess <= 0 || !last) return this;
    const left = this.round(last.amount - excess);
    return this.withAmount(last, left < (last.method.min ?? 0) ? 0 : left).spared();
  }

  /** Leaves the main method as much as it takes at least, or answers nothing. Vouchers alone leave what they leave. */
  private settled(): PaymentChoice | undefined {
    const { lackOfMain, lastBalance: last } = this;
    if (lackOfMain === 0 || !last) return this;
    const amount = this.round(last.amount - lackOfMain);
    return amount > 0 && amount >= constraintsOf(last.method).min ? this.withAmount(last, amount) : undefined;
  }

  /** How much more than is left to pay the main method takes at least. */
  private get lackOfMain(): number {
    const { main, rest } = this;
    return main && rest > 0 ? Math.max(0, this.round(this.leastOfMain(main) - rest)) : 0;
  }

  private leastOfMain({ min = 0 }: PaymentMethod): number {
    const isTopped = this.parts.some(({ method }) => method.singleUse);
    return isTopped ? Math.max(min, this.terms.limits?.min ?? 0) : min;
  }

  private get covered(): number {
    return this.sum(this.parts);
  }

  private sum(payments: readonly SelectedPayment[]): number {
    return this.round(payments.reduce((sum, { amount }) => sum + amount, 0));
  }

  /** Cents don't add up as binary numbers do. */
  private round(amount: number): number {
    return Number.isFinite(amount) ? roundToCurrency(amount, this.terms.currency) : amount;
  }

  private with(parts: readonly SelectedPayment[], main?: PaymentMethod): PaymentChoice {
    return new PaymentChoice(this.terms, parts, main);
  }

  /** Without the part when it pays nothing any more. */
  private withAmount(part: SelectedPayment, amount: number): PaymentChoice {
    const parts = this.parts.flatMap((other) => (other !== part ? other : amount > 0 ? { ...part, amount } : []));
    return this.with(parts, this.main);
  }
}

/** What lies on the given card first, then what can be used only once, as long as it is good. */
export const comparePaymentMethods =
  (cardId?: string) =>
  (first: PaymentMethod, second: PaymentMethod): number => {
    const isOwn = (method: PaymentMethod) => Number(method.cardId === cardId);
    const isOnce = ({ singleUse = false }: PaymentMethod) => Number(singleUse);
    const order = isOwn(second) - isOwn(first) || isOnce(second) - isOnce(first);
    if (order !== 0 || !first.singleUse) return order;
    const endOf = ({ endTime }: PaymentMethod) => endTime?.getTime() ?? Number.MAX_SAFE_INTEGER;
    return endOf(first) - endOf(second) || first.amount - second.amount;
  };
