/** Ways to pay, and the apps of other companies that bring some of them to a phone. */

export const PaymentMethodType = {
  APPLEPAY: 'applepay',
  GOOGLEPAY: 'googlepay',
  CARD: 'card',
  ALIPAY: 'alipay',
  GRABPAY: 'grabpay',
  LINEPAY: 'linepay',
  TNG: 'tng',
  PAYNOW: 'paynow',
  STOREDVALUE: 'storedvalue',
  MANUAL: 'manual',
  VOUCHER: 'voucher',
  CRYPTO: 'crypto',
  WALLET: 'wallet',
} as const;
export type PaymentMethodType = (typeof PaymentMethodType)[keyof typeof PaymentMethodType];

/** What a person has to do before a payment is sent. */
export const PaymentAuthorizationType = { SCAN: 'scan', NFC: 'nfc', BIOMETRIC: 'biometric', NONE: 'none' } as const;
export type PaymentAuthorizationType = (typeof PaymentAuthorizationType)[keyof typeof PaymentAuthorizationType];

/** Where a method's configuration says nothing. Apps and sheets of their own ask by themselves. */
export const PAYMENT_AUTHORIZATION_DEFAULTS: Readonly<Record<PaymentMethodType, PaymentAuthorizationType>> = {
  card: 'biometric',
  storedvalue: 'biometric',
  manual: 'scan',
  applepay: 'none',
  googlepay: 'none',
  alipay: 'none',
  grabpay: 'none',
  linepay: 'none',
  tng: 'none',
  paynow: 'none',
  wallet: 'none',
  crypto: 'none',
  voucher: 'none',
};

/** What is asked before a method pays: as its settings say, else as usual. */
export const resolveAuthorizationType = (method: string, given?: string): string =>
  given ?? (PAYMENT_AUTHORIZATION_DEFAULTS as Readonly<Partial<Record<string, string>>>)[method] ?? 'none';

export const requiresAuthorization = (type: string): boolean => type !== PaymentAuthorizationType.NONE;

/** Balances held on a card. */
export const STORED_VALUE_METHODS: readonly string[] = ['storedvalue', 'crypto', 'wallet'];
/** Complete when the payment run returns. */
export const DIRECT_PAYMENT_METHODS: readonly string[] = ['applepay', 'googlepay', 'card', ...STORED_VALUE_METHODS];
/** May pay a part of the total beside another method. */
export const PARTIAL_PAYMENT_METHODS: readonly string[] = [...STORED_VALUE_METHODS, 'voucher'];
export const SYNC_PAYMENT_METHODS: readonly string[] = [];

/** Paid on a sheet of the phone's own wallet. */
export const isNativePayMethod = (method: string): boolean => method === 'applepay' || method === 'googlepay';

export const isDirect = (method: string): boolean => DIRECT_PAYMENT_METHODS.includes(method);
export const isPartial = (method: string): boolean => PARTIAL_PAYMENT_METHODS.includes(method);
export const isStoredValue = (method: string): boolean => STORED_VALUE_METHODS.includes(method);
export const isSync = (method: string): boolean => SYNC_PAYMENT_METHODS.includes(method);

export function getProviderForMethod(method: string): string {
  if (isStoredValue(method)) return 'raderuro';
  return isNativePayMethod(method) ? method : 'stripe';
}

export interface PaymentApp {
  readonly name: string;
  readonly uriScheme: string;
  /** The Android application id. */
  readonly packageName: string;
  /** The payment method that the app provides. */
  readonly capability?: PaymentMethodType;
  readonly merchantIds?: readonly string[];
}
type CapabilityPaymentApp = PaymentApp & { readonly capability: PaymentMethodType };

export const PAYMENT_APPS: readonly PaymentApp[] = [
  { name: 'alipay', uriScheme: 'alipay://', packageName: 'com.eg.android.AlipayGphone', capability: 'alipay' },
  { name: 'alipay-hk', uriScheme: 'alipayhk://', packageName: 'hk.alipay.wallet', capability: 'alipay' },
  { name: 'linepay', uriScheme: 'line://', packageName: 'jp.naver.line.android', capability: 'linepay' },
  { name: 'grabpay', uriScheme: 'grab://', packageName: 'com.grabtaxi.passenger', capability: 'grabpay' },
  { name: 'tng', uriScheme: 'TNGDWallet://', packageName: 'my.com.tngdigital.ewallet', capability: 'tng' },
  {
    name: 'googlepay',
    uriScheme: 'gpay://',
    packageName: 'com.google.android.apps.nbu.paisa.user',
    capability: 'googlepay',
  },
  { name: 'atome', uriScheme: 'apaylater://', packageName: 'com.apaylater.android' },
  { name: 'favepay', uriScheme: 'fave://', packageName: 'com.kfit.fave' },
  { name: 'dbspaylah', uriScheme: 'dbspaylah://', packageName: 'com.dbs.dbspaylah' },
  { name: 'ocbc-payanyone', uriScheme: 'ocbcpao://', packageName: 'com.ocbc.pay' },
  { name: 'uob-mighty', uriScheme: 'mightysgapp://', packageName: 'com.uob.mighty.app' },
  { name: 'razerpay', uriScheme: 'razerpay://', packageName: 'com.mol.molwallet' },
  { name: 'netspay', uriScheme: 'netspay://', packageName: 'com.nets.netspay' },
  { name: 'boost', uriScheme: 'boostapp://', packageName: 'my.com.myboost' },
  { name: 'hsbc-payme', uriScheme: 'hsbcpaymeapp://', packageName: 'hk.com.hsbc.paymefromhsbc' },
  { name: 'jkopay', uriScheme: 'jkos://', packageName: 'com.jkos.app' },
  { name: 'pxpay', uriScheme: 'com-pxmart-pxpay://', packageName: 'com.pxmart.android' },
  { name: 'square-pos', uriScheme: 'square-register://', packageName: 'com.squareup' },
  { name: 'paypal', uriScheme: 'paypal://', packageName: 'com.paypal.android.p2pmobile' },
  { name: 'singtel-dash', uriScheme: 'mwallet://', packageName: 'com.SingTel.mWallet' },
  { name: 'venmo', uriScheme: 'venmo://', packageName: 'com.venmo' },
  { name: 'cash-app', uriScheme: 'cashme://', packageName: 'com.squareup.cash' },
  {
    name: 'shopeepaysg',
    uriScheme: 'shopeesg://',
    packageName: 'com.shopee.sg',
    merchantIds: ['shopee-sg', 'sasa-sg'],
  },
  { name: 'shopeepaymy', uriScheme: 'shopeemy://', packageName: 'com.shopee.my', merchantIds: ['shopee-my'] },
];

export const getCapabilityPaymentApps = (): CapabilityPaymentApp[] =>
  PAYMENT_APPS.filter((app): app is CapabilityPaymentApp => app.capability !== undefined);

/** Best first: callers take the first one. */
export const getPaymentAppsByCapability = (method: string): PaymentApp[] =>
  PAYMENT_APPS.filter(({ capability }) => capability === method);

export const getPaymentAppByName = (name: string): PaymentApp | undefined =>
  PAYMENT_APPS.find((app) => app.name === name);

export const getPaymentAppByUri = (uri: string): PaymentApp | undefined =>
  PAYMENT_APPS.find(({ uriScheme }) => uri.includes(uriScheme));

export function getPaymentAppByMerchantId(idOrIds: string | readonly string[]): PaymentApp | undefined {
  const wanted = typeof idOrIds === 'string' ? [idOrIds] : idOrIds;
  return PAYMENT_APPS.find(({ merchantIds }) => merchantIds?.some((id) => wanted.includes(id)));
}
