/** What a person reads about a value that won't do: what to do next, in a few words. */
import type { TranslateLabel } from '@/forms/labels/useLabelTranslator';
import type { SchemaFault } from './schemaValidator';

const say = (key: string, params: Readonly<Record<string, string>> = {}): string => {
  const query = String(new URLSearchParams(params));
  return `i18n:validation.${key}${query && `?${query}`}`;
};

export const REQUIRED = say('isRequired');
export const INVALID = say('invalid');

const withCount =
  (key: string) =>
  (limit: unknown): string =>
    say(key, { count: String(limit) });

const FORMAT_MESSAGES: Readonly<Partial<Record<string, string>>> = {
  email: say('email'),
  name: say('name'),
  uri: say('url'),
  url: say('url'),
};

const MESSAGES: Readonly<Partial<Record<string, (limit: unknown) => string>>> = {
  required: () => REQUIRED,
  // The one value that may be asked for in a form is a "yes".
  const: (limit) => (limit === true ? say('mustAgree') : INVALID),
  format: (format) => FORMAT_MESSAGES[String(format)] ?? INVALID,
  number: () => say('number'),
  minLength: withCount('minLength'),
  maxLength: withCount('maxLength'),
  minItems: withCount('minItems'),
  maxItems: withCount('maxItems'),
  minimum: withCount('minimum'),
  maximum: withCount('maximum'),
  minAge: withCount('minAge'),
  maxAge: withCount('maxAge'),
  dateAfter: (label) => (typeof label === 'string' ? say('dateAfter', { date: label }) : INVALID),
};

/** A label. */
export function messageOf({ keyword, limit }: Omit<SchemaFault, 'path'>): string {
  const write = Object.hasOwn(MESSAGES, keyword) ? MESSAGES[keyword] : undefined;
  // Without its limit (the schema refers to another one) a sentence about it would be cut short.
  return write && (limit !== undefined || keyword === 'required') ? write(limit) : INVALID;
}

/** A field's own texts, by message: the whole label, its key, or the last word of the key. */
export type ValidationMessages = Readonly<Record<string, string>>;

export function resolveValidationMessage(
  message: string | null | undefined,
  own: ValidationMessages | null | undefined,
  translateLabel: TranslateLabel,
): string {
  if (!message) return '';
  // What a check that fails without a word is recorded as.
  const label = message === 'invalid' ? INVALID : message;
  const [key = ''] = label.replace(/^i18n:/, '').split('?');
  const name = [message, label, key, key.slice(key.lastIndexOf('.') + 1)].find((by) => own && Object.hasOwn(own, by));
  return translateLabel(name === undefined ? label : own?.[name]);
}
