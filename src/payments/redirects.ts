/**
 * Payments that leave the app: the person pays in a wallet's app or on a page, and a link brings them back.
 * What both ends have to agree on stands here.
 */
import { APP_SCHEME } from '@/core/settings/appAddresses';
import { getText, getValue, isObject, objectsIn, type PlainObject, textsIn } from '@/core/util/objects';

const SCHEME = `${APP_SCHEME}//`;
export const DEFAULT_RETURN_URL = `${SCHEME}payment/`;
const RETURN_URLS: Readonly<Partial<Record<string, string>>> = {
  alipay: `${SCHEME}safepay/`,
  grabpay: `${SCHEME}grabpay/`,
  linepay: `${SCHEME}linepay/`,
  tng: `${SCHEME}tng/`,
  paynow: `${SCHEME}paynow/`,
};

export const isRedirectMethod = (method: string): boolean => Object.hasOwn(RETURN_URLS, method);
export const getReturnURL = (method: string): string => RETURN_URLS[method] ?? DEFAULT_RETURN_URL;

/** How to tell from a return link what became of the payment. */
interface Indicator {
  readonly type?: unknown;
  readonly field?: unknown;
  readonly value?: unknown;
}

export interface RedirectSchema {
  readonly correlationTemplate?: unknown;
  readonly successIndicator?: unknown;
  readonly failureIndicator?: unknown;
  /** By the name of a value: the place of its segment, counted from the payment's id, or its name in the query. */
  readonly paramMapping?: unknown;
}

/** The template of a method at one provider, else that of the method. */
export function findTemplate(templates: unknown, method: string, provider: string): PlainObject | undefined {
  if (!isObject(templates)) return undefined;
  const keys = [`${method}:${provider}`, method];
  return keys.map((key) => (Object.hasOwn(templates, key) ? templates[key] : undefined)).find(isObject);
}

export function getRedirectSchema(templates: unknown, method: string, provider: string): RedirectSchema | undefined {
  const schema = getValue(findTemplate(templates, method, provider), 'redirectSchema');
  return isObject(schema) ? schema : undefined;
}

interface PaymentNames {
  readonly provider: string;
  readonly method: string;
  readonly paymentId: string;
}

const CORRELATION_TEMPLATE = 'provider-paymentId';

/**
 * Ties a return link to the payment that waits for it. Whoever waits and whoever reads the link ask here, with
 * the same settings. Only what both know counts: a merchant's id in the template is passed over.
 */
export function buildCorrelationId(templates: unknown, names: PaymentNames): string {
  const template = getText(getRedirectSchema(templates, names.method, names.provider), 'correlationTemplate');
  const fill = (text: string): string =>
    text
      .split('-')
      .map((name) => getText(names, name))
      .filter(Boolean)
      .join('-');
  return fill(template ?? CORRELATION_TEMPLATE) || fill(CORRELATION_TEMPLATE);
}

type ReturnValues = Readonly<Record<string, string>> & Readonly<Record<'status' | 'provider' | 'paymentId', string>>;

/** Reads "…/status/provider/payment id/…?…". A segment may be empty without moving the others. */
export function parseRedirectParams({ pathname, searchParams }: URL, schema: RedirectSchema): ReturnValues {
  const segments = pathname.replace(/^\//, '').split('/');
  const [status = '', provider = '', paymentId = ''] = segments;
  const sources = Object.entries(isObject(schema.paramMapping) ? schema.paramMapping : {});
  const mapped = sources.map(([name, source]) => [
    name,
    (typeof source === 'number' ? segments[2 + source] : searchParams.get(String(source))) ?? '',
  ]);
  return { status, provider, paymentId, ...Object.fromEntries(mapped) };
}

function matches(indicator: Indicator, values: ReturnValues, pathname: string): boolean {
  const expected = textsIn([indicator.value].flat());
  switch (indicator.type) {
    case 'none':
      return false;
    case 'field': {
      const value = (getText(values, String(indicator.field)) ?? '').toLowerCase();
      return expected.some((text) => text.toLowerCase() === value);
    }
    case 'pathname':
      return expected.some((text) => pathname.includes(text));
    default:
      return true;
  }
}

type RedirectOutcome =
  { readonly success: true; readonly error?: undefined } | { readonly success: false; readonly error: string };

/** What the link claims. Only the server knows whether it is true. */
export function determineOutcome(
  schema: RedirectSchema | undefined,
  values: ReturnValues,
  pathname: string,
): RedirectOutcome {
  if (!schema) return { success: false, error: 'No redirect schema configured' };
  const [successIndicator = {}, failureIndicator] = [schema.successIndicator, schema.failureIndicator].map(
    (indicator) => objectsIn([indicator])[0],
  );
  if (failureIndicator && matches(failureIndicator, values, pathname)) {
    const reason = ['error', 'errorDescription', 'status'].find((name) => Object.hasOwn(values, name));
    return { success: false, error: getText(values, reason ?? '') ?? 'Payment failed' };
  }
  const isPaid = failureIndicator?.type === 'none' || matches(successIndicator, values, pathname);
  return isPaid ? { success: true } : { success: false, error: 'Unexpected payment state' };
}
