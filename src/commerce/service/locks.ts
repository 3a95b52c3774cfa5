/** Which bags a checkout works with. */
import { AppError } from '@/core/errors/appError';
import { COMMERCE } from '@/core/errors/codes';
import type { OpenOrders } from '../openOrders';

interface Lock {
  readonly cardId: string;
  readonly bagName: string;
  readonly checkoutId: string;
  /** Nobody looks at its payment any more. */
  readonly isLeft?: boolean;
}

export class BagLocks {
  private locks: readonly Lock[] = [];

  constructor(private readonly openOrders: Pick<OpenOrders, 'findByBag' | 'giveUp'>) {}

  /** Without a name any bag of the card. */
  isLocked(cardId: string, bagName?: string): boolean {
    return this.isHeld(cardId, bagName) || this.openOrders.findByBag(cardId, bagName).length > 0;
  }

  /**
   * A running checkout refuses; an order that nobody heard of any more is looked into first. Whoever has left its
   * payment open hears that it can't be finished any more.
   */
  async requireFree(cardId: string, bagName: string): Promise<void> {
    if (!this.isHeld(cardId, bagName)) await this.openOrders.giveUp(this.openOrders.findByBag(cardId, bagName));
    this.refuse(cardId, bagName);
  }

  refuse(cardId: string, bagName: string): void {
    if (!this.isLocked(cardId, bagName)) return;
    throw new AppError({ code: COMMERCE.BAG_LOCKED, message: 'Cannot modify bag during checkout' });
  }

  lock(cardId: string, bagName: string, checkoutId: string): void {
    this.locks = [...this.locks, { cardId, bagName, checkoutId }];
  }

  /** From now on it is as after a restart: who wants the bag asks what became of its order. */
  leave(checkoutId: string): void {
    this.locks = this.locks.map((lock) => (lock.checkoutId === checkoutId ? { ...lock, isLeft: true } : lock));
  }

  find(cardId: string, bagName: string): Lock | undefined {
    return this.locks.find((lock) => lock.cardId === cardId && lock.bagName === bagName);
  }

  /** However often it was locked. Answers the bag that is free again. */
  release(checkoutId: string): Lock | undefined {
    const released = this.locks.find((lock) => lock.checkoutId === checkoutId);
    this.locks = this.locks.filter((lock) => lock.checkoutId !== checkoutId);
    return released;
  }

  private isHeld(cardId: string, bagName?: string): boolean {
    return this.locks.some((lock) => !lock.isLeft && lock.cardId === cardId && (!bagName || lock.bagName === bagName));
  }
}
