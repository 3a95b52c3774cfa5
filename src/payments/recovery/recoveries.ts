/** One after the other: two payments that end at once would cover each other. */
import { logger } from '@/core/log/logger';
import { ShownState } from '../sheet/shownState';
import { type RecoveredPayment, type RecoveryNews, showRecovery } from './recoverySheet';

const log = logger('PaymentRecovery');

const NOTHING_MORE = { result: undefined, problem: undefined, label: undefined, ways: undefined };

export class Recoveries {
  private shown: RecoveryNews | undefined;
  private waiting: readonly RecoveredPayment[] = [];

  /** Goes with the mode: the next person sees nothing of this one's payments. */
  constructor(private readonly signal: AbortSignal) {}

  isTellingOf({ correlationId }: Pick<RecoveredPayment, 'correlationId'>): boolean {
    return this.shown?.read().correlationId === correlationId;
  }

  tell(payment: RecoveredPayment): void {
    if (this.signal.aborted) return;
    if (this.isTellingOf(payment)) {
      // Whatever it doesn't say any more is over.
      this.shown?.change({ ...NOTHING_MORE, ...payment });
      return;
    }
    if (!this.shown) void this.show(payment);
    // What is still being finished will be told when it has ended.
    else if (payment.result) this.waiting = [...this.waiting, payment];
  }

  private async show(payment: RecoveredPayment): Promise<void> {
    this.shown = new ShownState(payment);
    try {
      await showRecovery(this.shown);
    } catch (cause) {
      log.warn('Nobody could be told how a payment ended', {}, cause);
    }
    this.shown = undefined;
    const [next, ...others] = this.waiting;
    this.waiting = others;
    if (next) this.tell(next);
  }
}
