/** Offers that the person took out of their bag. Nothing else brings them back, as long as the app runs. */
import { getText } from '@/core/util/objects';
import type { PolicyOffer } from '../policy/bagPolicy';

interface Removed {
  readonly offerId?: string;
  readonly masterId?: string;
  /** Each offer of the master can be used, so only this one is meant. */
  readonly multiple: boolean;
}

const keyOf = ({ offerId, masterId, multiple }: Removed): string =>
  multiple && offerId ? `i:${offerId}` : `m:${masterId}`;

const removedAs = ({ id, masterId, discount, redemption }: PolicyOffer): Removed => ({
  offerId: id,
  masterId: getText(discount, 'offerMasterId') || masterId || id,
  multiple: redemption?.multiple === true,
});

export class RemovedOffers {
  private readonly keys = new Map<string, ReadonlySet<string>>();

  add(cardId: string, offer: Removed): void {
    this.keys.set(cardId, new Set([...(this.keys.get(cardId) ?? []), keyOf(offer)]));
  }

  isRemoved(cardId: string, offer: Removed): boolean {
    return this.keys.get(cardId)?.has(keyOf(offer)) === true;
  }

  has(cardId: string): boolean {
    return this.keys.has(cardId);
  }

  forget(cardId: string): void {
    this.keys.delete(cardId);
  }

  without(cardId: string, offers: readonly PolicyOffer[]): readonly PolicyOffer[] {
    return this.has(cardId) ? offers.filter((offer) => !this.isRemoved(cardId, removedAs(offer))) : offers;
  }
}
