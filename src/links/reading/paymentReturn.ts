/** Links by which wallets and banks send people back: "orvik://grabpay/success/stripe/<payment>?…". */
import { getField, getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import type { PaymentReturn } from '@/payments/events';
import { buildCorrelationId, determineOutcome, getRedirectSchema, parseRedirectParams } from '@/payments/redirects';
import type { AppLink } from './appLink';

const hostOf = (address: string | undefined): string | undefined =>
  /^[a-z][a-z\d+.-]*:\/\/([^/?#]+)/i.exec(address ?? '')?.[1];

/** The payment method that sends people back to this host, or is called like it. */
function methodAt(host: string, templates: PlainObject): string | undefined {
  return Object.keys(templates)
    .filter((name) => !name.includes(':'))
    .filter((name) => name === host || hostOf(getText(templates[name], 'returnURL')) === host)
    .at(-1);
}

const providersOf = (configuration: unknown): string[] =>
  objectsIn(Array.isArray(configuration) ? configuration : [configuration]).flatMap(
    ({ provider }) => (typeof provider === 'string' && provider) || [],
  );

/** Null for links that are about something else. */
export function readPaymentReturn({ url, segments }: AppLink, payments: object): PaymentReturn | null {
  const templates = getField(payments, 'intentTemplates', 'object') ?? {};
  const config = getField(payments, 'config', 'object') ?? {};
  const [host = '', , named] = segments;
  const method = methodAt(host, templates);
  if (!method) return null;
  const provider = named || providersOf(getValue(config, method))[0];
  const schema = provider && getRedirectSchema(templates, method, provider);
  if (!schema || !Object.values(config).some((one) => providersOf(one).includes(provider))) return null;
  // A browser's URL knows no paths of schemes that it doesn't know.
  const redirect = new URL(url.replace(/^orvik:\/\/[^/?#]*/, 'https://return.invalid'));
  const values = parseRedirectParams(redirect, schema);
  const { paymentId, status } = values;
  const correlationId = buildCorrelationId(templates, { provider, method, paymentId });
  const { pathname } = redirect;
  return {
    method,
    provider,
    correlationId,
    pathname,
    status,
    paymentId,
    ...determineOutcome(schema, values, pathname),
  };
}
