/** How brands are paid, and what the server says of payment companies for which the app has no code. */
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import type { ProgrammePart } from './programme';

const stripe = { provider: 'stripe' };
const own = { provider: 'raderuro' };

const { intentTemplates } = BASE_SETTINGS.Payments;

export const paymentSettings = {
  intentTemplates: {
    ...intentTemplates,
    'linepay:mypay': {
      ...intentTemplates.grabpay,
      fields: ['amount', 'currency', 'returnURL', 'appScheme'],
      returnURL: 'orvik://linepay/',
      appScheme: 'orvik',
    },
  },
};

/** Of the processor that the phone plays. */
export const paymentCredentials = { payments: { stripe: { publishableKey: 'pk_test_played' } } };

const everything = {
  card: stripe,
  applepay: stripe,
  googlepay: stripe,
  alipay: stripe,
  grabpay: stripe,
  paynow: stripe,
  linepay: { provider: 'mypay' },
  storedvalue: own,
  voucher: own,
};

/** By the brand's key; the others take what the app offers everywhere. */
const PAYMENTS: Readonly<Partial<Record<string, object>>> = {
  morrowbean: {
    payee: 'Morrowbean Coffee',
    methods: {
      ...everything,
      card: { ...stripe, stripeAccount: 'acct_morrowbean' },
      manual: { ...own, fulfillments: ['dinein', 'pickup'] },
    },
    limits: { min: 0.5, maxMethods: 3 },
  },
  needlegroove: {
    payee: 'Needlegroove Records',
    methods: { card: stripe, applepay: stripe, googlepay: stripe, storedvalue: own },
  },
};

export const payments: ProgrammePart = (key) => (PAYMENTS[key] ? { payments: PAYMENTS[key] } : {});
