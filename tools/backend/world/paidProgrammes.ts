/** Programmes that cost something: memberships with their plans, and cards with money on them. */
import type { PlainObject } from '@/core/util/objects';
import type { Brand, Price } from './brands/brand';
import { worldId } from './ids';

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

export function paidProgramme(key: string, brand: Brand) {
  const { prices, sells, upgradeFrom } = brand;
  if (!prices) return {};
  const money = {
    payments: { currency },
    commerce: { pricings: prices.map((price, index) => pricing(key, price, index)) },
  };
  if (sells === 'giftcard') {
    const style = { color: '#FFFFFF', format: '{symbol}{value}' };
    return { ...money, storedValue: { kind: 'giftcard', name: 'Balance', enabled: true, currency, style } };
  }
  const qualifiers = {
    ...(prices.some(({ name }) => name === 'renew') && { renew: WEEKS_AROUND_THE_END }),
    ...(upgradeFrom && { upgrade: { fromMasters: upgradeFrom.map((other) => worldId('cardmaster', other)) } }),
  };
  return { ...money, policies: { perUser: brand.perUser ?? 1, perOrder: 1, qualifiers } };
}
