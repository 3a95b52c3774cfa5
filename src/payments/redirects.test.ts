import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import {
  buildCorrelationId,
  determineOutcome,
  getRedirectSchema,
  getReturnURL,
  parseRedirectParams,
  type RedirectSchema,
} from './redirects';

const payment = { provider: 'stripe', method: 'grabpay', paymentId: 'P1' };
const withTemplate = (correlationTemplate: string, key = 'grabpay') => ({
  [key]: { redirectSchema: { correlationTemplate } },
});

it.each([
  { why: 'without templates', templates: undefined, expected: 'stripe-P1' },
  { why: 'by the method’s template', templates: withTemplate('method-paymentId'), expected: 'grabpay-P1' },
  {
    why: 'by the template of method and provider first',
    templates: { ...withTemplate('method'), ...withTemplate('paymentId', 'grabpay:stripe') },
    expected: 'P1',
  },
  // The link's reader may know another merchant's id than the payer.
  { why: 'without the merchant', templates: withTemplate('provider-merchantId-paymentId'), expected: 'stripe-P1' },
  { why: 'where the template gives nothing', templates: withTemplate('merchantId'), expected: 'stripe-P1' },
])('names a payment and its link alike $why', ({ templates, expected }) => {
  expect(buildCorrelationId(templates, payment)).toBe(expected);
});

it.each([
  ['orvik://safepay/success/stripe/P1?x=1', { status: 'success', provider: 'stripe', paymentId: 'P1', ref: '' }],
  ['orvik://safepay/success//P1/R7?x=1', { status: 'success', provider: '', paymentId: 'P1', ref: 'R7' }],
])('reads %s', (link, expected) => {
  const schema = { paramMapping: { ref: 1, code: 'x' } };
  expect(parseRedirectParams(new URL(link), schema)).toEqual({ ...expected, code: '1' });
});

const status = (value: string | string[]) => ({ type: 'field', field: 'status', value });

it.each<{ schema: RedirectSchema | undefined; link: string; error: string | undefined }>([
  { schema: undefined, link: 'success', error: 'No redirect schema configured' },
  { schema: { successIndicator: status(['Succeeded', 'paid']) }, link: 'SUCCEEDED', error: undefined },
  { schema: { successIndicator: status('paid') }, link: 'failed', error: 'Unexpected payment state' },
  { schema: { successIndicator: status('paid'), failureIndicator: { type: 'none' } }, link: 'x', error: undefined },
  { schema: { failureIndicator: { type: 'pathname', value: '/declined' } }, link: 'declined', error: 'declined' },
  { schema: { successIndicator: { type: 'implicit' } }, link: 'anything', error: undefined },
])('takes "$link" for $error', ({ schema, link, error }) => {
  const { pathname } = new URL(`orvik://grabpay/${link}/stripe/P1`);
  const values = { status: link, provider: 'stripe', paymentId: 'P1' };
  expect(determineOutcome(schema, values, pathname)).toEqual(error ? { success: false, error } : { success: true });
});

it.each(['alipay', 'grabpay', 'paynow'])(
  'can read the way back from %s with the settings that the app has',
  (method) => {
    const schema = getRedirectSchema(BASE_SETTINGS.Payments.intentTemplates, method, 'stripe');
    const read = (link: string) => {
      const url = new URL(`${getReturnURL(method)}${link}/stripe/P1`);
      return determineOutcome(schema, parseRedirectParams(url, schema ?? {}), url.pathname).success;
    };
    expect([read('success'), read('cancelled')]).toEqual([true, false]);
  },
);
