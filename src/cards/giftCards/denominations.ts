/** The amounts that a gift card can be bought with. */
import { logger } from '@/core/log/logger';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { type CardMasterPricing, chargeFor, getCardMasterPricings, type Seller } from '../pricings';

const log = logger('GiftCardDenominations');

export interface GiftCardDenomination {
  /** Tells it from the others of the program. */
  readonly key: string;
  readonly title: string;
  readonly sku?: string;
  readonly variantId?: string;
  readonly productId?: string;
  /** What one costs now. */
  readonly unitPrice: number;
  /** What is on the card: the usual price. */
  readonly faceValue: number;
  /** The usual price, while a sale is on. */
  readonly originalPrice?: number;
  readonly currency: string;
  readonly paymentMethods?: readonly string[];
  /** The face that the card gets. */
  readonly imageIndex: number;
}

/** Brands needn't name their amounts, and may give several the same name: counts must never run together. */
function keysOf(pricings: readonly CardMasterPricing[]): string[] {
  const isUnique = (field: 'name' | 'sku', value: string | undefined): value is string =>
    Boolean(value) && pricings.filter((pricing) => pricing[field] === value).length === 1;
  return pricings.map(({ name, sku }, index) => {
    if (isUnique('name', name)) return `name ${name}`;
    return isUnique('sku', sku) ? `sku ${sku}` : `position ${index}`;
  });
}

/** One that nobody can tell the currency of is not for sale. */
export function buildDenominations(master: Seller & Pick<CardMaster, 'id'>): GiftCardDenomination[] {
  const pricings = getCardMasterPricings(master);
  const keys = keysOf(pricings);
  return pricings.flatMap((pricing, index) => {
    const { name, sku, title, variantId, productId, paymentMethods, imageIndex = index } = pricing;
    const { amount: unitPrice, originalAmount: originalPrice, currency } = chargeFor(pricing, master);
    if (!currency) {
      log.error('Missing currency for gift card', { masterId: master.id, sku: sku || name || index });
      return [];
    }
    const product = { sku: sku || name, variantId, productId, paymentMethods, imageIndex };
    const price = { unitPrice, faceValue: originalPrice ?? unitPrice, originalPrice, currency };
    return { key: keys[index] ?? String(index), title: title || name || '', ...product, ...price };
  });
}

/** The face of a card with the index; there may be fewer faces than amounts. */
export const imageAt = <Image>(images: ArrayLike<Image>, index: number): Image | undefined =>
  images.length > 0 ? images[index % images.length] : undefined;
