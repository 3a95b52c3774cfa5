/** What of a bag decides about its order, in a few letters. */
import type { BagRecord } from '../bagRecord';

const BASIS = 2_166_136_261;
const PRIME = 16_777_619;

/** 32-bit FNV-1a over the text's UTF-16 units. */
function hashOf(text: string): string {
  let hash = BASIS;
  for (let at = 0; at < text.length; at += 1) hash = Math.imul(hash ^ text.charCodeAt(at), PRIME);
  return (hash >>> 0).toString(36);
}

type Hashed = Pick<
  BagRecord,
  'discountsApplied' | 'fulfillment' | 'items' | 'subtotalPrice' | 'totalDiscounts' | 'totalPrice' | 'totalTax'
>;

export function generateStateHash(bag: Hashed): string {
  const { discountsApplied, fulfillment, items, subtotalPrice, totalDiscounts, totalPrice, totalTax } = bag;
  return hashOf(
    JSON.stringify({
      discounts: discountsApplied.map(({ offerId, amount }) => ({ offerId, amount })),
      fulfillment: fulfillment ? { type: fulfillment.type, price: fulfillment.price } : null,
      items: items.map(({ id, quantity, price }) => ({ id, quantity, price })),
      subtotalPrice,
      totalDiscounts,
      totalPrice,
      totalTax,
    }),
  );
}

export const validateStateHash = (bag: Hashed, hash: string): boolean => generateStateHash(bag) === hash;
