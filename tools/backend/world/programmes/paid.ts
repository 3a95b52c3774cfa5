/** Programmes that cost something: memberships with their plans, and cards with money on them. */
import type { PlainObject } from '@/core/util/objects';
import type { Brand } from '../brands/brand';
import { worldId } from '../ids';
import type { ProgrammePart } from './programme';

/** What one pays to join, to renew or to get a better card, or for a gift card's denomination. */
interface Price {
  name: string;
  title: string;
  value: number;
  /** Singapore's without it. */
  currency?: 'SGD' | 'JPY';
  /** Days that a membership lasts. */
  days?: number;
  /** While a sale runs. */
  sale?: number;
  paymentMethods?: readonly string[];
}

export interface PaidBrand {
  /** What a paid programme is: a card with money on it, or a membership. */
  sells?: 'giftcard' | 'membership';
  prices?: readonly Price[];
  /** How many can be bought at once. */
  perOrder?: number;
  /** Programmes by key whose members may change over, and those that rule this one out. */
  upgradeFrom?: readonly string[];
  excludes?: readonly string[];
}

export const currency = { code: 'SGD', symbol: 'S$', precision: 2 };
const CURRENCIES = { SGD: currency, JPY: { code: 'JPY', symbol: '¥', precision: 0 } };

/** The money that a card bought at this price holds. */
export const currencyOf = ({ currency: code }: PlainObject) =>
  Object.values(CURRENCIES).find((known) => known.code === code) ?? currency;

/** The first step of a paid programme is paid; whoever buys a card of it never stands there. */
export function signupSteps({ sells }: Brand): string[] {
  if (sells === 'giftcard') return ['payment', 'done'];
  return sells === 'membership' ? ['payment', 'register', 'done'] : ['register', 'done'];
}

function pricing(key: string, price: Price, index: number) {
  const sku = `${key}-${price.name}-${price.title}`.toLowerCase().replaceAll(/\W+/g, '-');
  const { code } = CURRENCIES[price.currency ?? 'SGD'];
  return {
    name: price.name,
    title: price.title,
    sku,
    productId: worldId('product', key),
    variantId: worldId('variant', sku),
    price: { value: price.value, currency: code },
    unitPrice: price.value,
    currency: code,
    imageIndex: index,
    ...(price.days && { tenure: `P${price.days}D` }),
    ...(price.sale && { salePrice: { value: price.sale } }),
    ...(price.paymentMethods && { paymentMethods: price.paymentMethods }),
  };
}

const WEEKS_AROUND_THE_END = { before: 'P-30D', after: 'P30D' };

export const paidProgramme: ProgrammePart = (key, { prices, sells, upgradeFrom, perOrder = 1, excludes = [] }) => {
  const common = {
    features: { storedValue: sells === 'giftcard', pay2Join: sells === 'membership' },
    policies: { perOrder },
    excludeCardMasterIds: excludes.map((other) => worldId('cardmaster', other)),
  };
  if (!prices) return common;
  const money = {
    ...common,
    payments: { currency },
    commerce: { pricings: prices.map((price, index) => pricing(key, price, index)) },
  };
  if (sells === 'giftcard') {
    const style = { color: '#FFFFFF', format: '{symbol}{value}' };
    return { ...money, storedValue: { kind: 'giftcard', name: 'Balance', enabled: true, currency, style } };
  }
  const older = upgradeFrom?.map((other) => worldId('cardmaster', other));
  const qualifiers = {
    ...(prices.some(({ name }) => name === 'renew') && { renew: WEEKS_AROUND_THE_END }),
    ...(older && { upgrade: { fromMasters: older }, join: { relatedMasters: older } }),
  };
  return { ...money, policies: { perOrder, qualifiers } };
};
