import { isOver } from '@/core/time/period';
import type { Card } from '@/data/records/cards/card';

/** Ten minutes after a tap the person has other things in mind. */
export const PENDING_ACTION_TTL_MS = 600_000;

export interface PendingAction {
  /** The same for the same action, so that a second tap adds nothing. */
  id: string;
  expiresAt: number;
  replay(card: Card): Promise<unknown>;
}

/** Actions that wait for a card, by the card's program. In memory only: a new start has forgotten them. */
export class PendingActions {
  private readonly buckets = new Map<string, readonly PendingAction[]>();

  get masterIds(): readonly string[] {
    return [...this.buckets.keys()];
  }

  has(masterId: string): boolean {
    return this.buckets.has(masterId);
  }

  add(masterId: string, action: PendingAction): void {
    const bucket = this.buckets.get(masterId) ?? [];
    const isKnown = bucket.some(({ id }) => id === action.id);
    this.buckets.set(
      masterId,
      isKnown ? bucket.map((pending) => (pending.id === action.id ? action : pending)) : [...bucket, action],
    );
  }

  /** Takes them out, in the order in which they came. */
  drain(masterId: string): readonly PendingAction[] {
    const bucket = this.buckets.get(masterId) ?? [];
    this.buckets.delete(masterId);
    return bucket;
  }

  sweep(now = Date.now()): void {
    for (const [masterId, bucket] of [...this.buckets]) {
      const left = bucket.filter(({ expiresAt }) => !isOver(expiresAt, now));
      if (left.length > 0) this.buckets.set(masterId, left);
      else this.buckets.delete(masterId);
    }
  }

  clear(): void {
    this.buckets.clear();
  }
}
