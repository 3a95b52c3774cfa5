/** Pictures and plain names of ways to pay, and where the apps of the regional ones are found. */
import { getPaymentAppsByCapability } from '@/settings/capabilities/paymentMethods';
import { PAYMENT_PICTURES } from '@/shared/ui/images/paymentSigns';
import type { PaymentMethod } from './methods';

const PICTURES: Readonly<Record<string, number>> = PAYMENT_PICTURES;
const BRANDS = ['visa', 'mastercard', 'amex', 'unionpay', 'jcb', 'dinersclub', 'discover'] as const;
/** All pictures have the same size. */
const SIZE = { width: 80, height: 50 } as const;

/** Wallets that are paid with in their own apps. */
export const REGIONAL_APP_METHODS = ['alipay', 'grabpay', 'linepay', 'tng'] as const;
/** Listed where people see how they can pay, with nothing to install or to remove. */
export const REGIONAL_INFO_METHODS = ['paynow'] as const;

const plain = (name: string): string => name.toLowerCase().replace(/[^a-z0-9]/g, '');
const pictureOf = (name: string): number | null => (Object.hasOwn(PICTURES, name) ? (PICTURES[name] ?? null) : null);

export const getPaymentIcon = (name: string): number | null => pictureOf(plain(name));

export const getPaymentIconWithFallback = (name: string, fallback = 'card'): number =>
  getPaymentIcon(name) ?? getPaymentIcon(fallback) ?? PAYMENT_PICTURES.card;

const METHOD_PICTURES: ReadonlyMap<string, number> = new Map([
  ...['storedvalue', 'crypto', 'wallet'].map((type) => [type, PAYMENT_PICTURES.storecredits] as const),
  ['voucher', PAYMENT_PICTURES.giftcard],
]);

export const getPaymentMethodIcon = (type: string): number =>
  METHOD_PICTURES.get(type) ?? getPaymentIconWithFallback(type);

/** A card's own sign where it has one. */
export const pictureOfMethod = ({ type, brand, icon }: Pick<PaymentMethod, 'type' | 'brand' | 'icon'>) =>
  (type === 'card' && getCardBrandIcon(brand)) || icon;

const BRAND_ALIASES: ReadonlyMap<string, string> = new Map([
  ['diners', 'dinersclub'],
  ['americanexpress', 'amex'],
]);

export function getCardBrandIcon(brand: string | undefined): number | null {
  const name = plain(brand ?? '');
  return pictureOf(BRAND_ALIASES.get(name) ?? name);
}

export const getPaymentIconDimensions = () => SIZE;
export const getCardBrandIconDimensions = (_brand: string) => SIZE;

export const scalePaymentIcon = (height: number) => ({ width: (SIZE.width / SIZE.height) * height, height });

const METHOD_NAMES: ReadonlyMap<string, string> = new Map([
  ['card', 'Cards'],
  ['applepay', 'Apple Pay'],
  ['googlepay', 'Google Pay'],
  ['alipay', 'Alipay'],
  ['grabpay', 'GrabPay'],
  ['linepay', 'LINE Pay'],
  ['tng', "Touch 'n Go"],
  ['paynow', 'PayNow'],
  ['storedvalue', 'Stored Value'],
  ['voucher', 'Voucher'],
  ['manual', 'Manual Payment'],
  ['crypto', 'Cryptocurrency'],
  ['wallet', 'Wallet'],
]);
/** In English, for logs and for names that need no translation. */
export const getPaymentMethodName = (type: string): string => METHOD_NAMES.get(type) ?? type;

export const getSupportedCardBrands = () =>
  BRANDS.map((name) => ({
    name,
    icon: PAYMENT_PICTURES[name],
    displayName: name.charAt(0).toUpperCase() + name.slice(1),
  }));

const APP_STORE_IDS: ReadonlyMap<string, string> = new Map([
  ['alipay', 'id333206289'],
  ['grabpay', 'id647268330'],
  ['linepay', 'id443904275'],
  ['tng', 'id1344696702'],
]);

export function getAppStoreUrls(type: string): { readonly ios: string; readonly android: string } | null {
  const id = APP_STORE_IDS.get(type);
  const [app] = getPaymentAppsByCapability(type);
  if (!id || !app) return null;
  return { ios: `https://apps.apple.com/app/${id}`, android: `market://details?id=${app.packageName}` };
}
