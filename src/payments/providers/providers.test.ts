import type { PlainObject } from '@/core/util/objects';
import type { PaymentLeg } from '../payment';
import { StripeProvider } from '../stripe/stripeProvider';
import { RaderUroProvider } from './ownPay';
import { GenericPaymentProvider } from './template';

const nobody = { call: async () => undefined };
const stripe = (config: object = {}) =>
  new StripeProvider({ publishableKey: 'pk_test', ...config }, nobody, async () => undefined);
const leg = { provider: 'raderuro', method: 'voucher', amount: 5, currency: 'SGD' };

it('says what each company takes, and where', async () => {
  expect(stripe().supportsMethod('googlepay')).toBe(true);
  expect(stripe({ enableGooglePay: false }).supportsMethod('googlepay')).toBe(false);
  const template = new GenericPaymentProvider('mypay', {
    supportedMethods: ['card'],
    countries: ['SG'],
    supportedNetworks: ['visa'],
  });
  expect([template.supportsCountry('sg'), template.supportsCountry('MY'), template.supportsNetwork('VISA')]).toEqual([
    true,
    false,
    true,
  ]);
  expect(await template.getCapabilities()).toMatchObject({
    features: ['payment', 'card-payment'],
    regions: ['SG'],
    metadata: { provider: 'mypay', environment: 'production' },
  });
});

it.each<[string, Partial<PaymentLeg>, string | undefined]>([
  ['a voucher', {}, undefined],
  ['nothing for a machine that trusts people', { amount: 0, capture: false }, undefined],
  ['nothing', { amount: 0 }, 'amount_too_small'],
  ['no number', { amount: Number.NaN }, 'amount_too_small'],
  ['no currency', { currency: '' }, 'validation_format'],
  ['no method', { method: '' }, 'validation_required'],
  ['a card', { method: 'card' }, 'payment_method_not_supported'],
])('lets the own company be paid by %s, or says why not', (_, changes, code) => {
  const check = () => new RaderUroProvider({}).validatePaymentRequest({ ...leg, ...changes });
  if (code) expect(check).toThrow(expect.objectContaining({ code }));
  else expect(check).not.toThrow();
});

it.each([
  ['the payment', { authorize: 'none' }, { authorize: 'scan' }, 'none'],
  ['the settings', {}, { authorize: 'scan' }, 'scan'],
  ['neither', {}, {}, 'biometric'],
])('asks before a card pays as %s wants it', (_, details, config, asked) => {
  expect(stripe(config).resolveAuthorizationType({ ...leg, method: 'card', details })).toBe(asked);
});

it('puts a wallet’s data where the template wants them, and leaves none behind', () => {
  const credentials = { paymentData: { token: 't' }, cardInfo: 'Visa' };
  const pay = (config: PlainObject) =>
    new GenericPaymentProvider('mypay', config).preparePayment({ ...leg, method: 'googlepay', credentials });
  expect(pay({})).toMatchObject({ intent: credentials });
  const intentTemplates = { googlepay: { fields: ['amount'], paymentDataNesting: true } };
  expect(pay({ intentTemplates, merchantIdentifier: 'm1' })).toMatchObject({
    intent: { amount: 5, paymentData: { merchantIdentifier: 'm1', token: 't' }, cardInfo: 'Visa' },
  });
});
