/**
 * Texts with placeholders: "{{card.id}}" in command data and widget parameters, "{id}" in the
 * addresses of remote calls. A placeholder without a value stays, so that a later step with
 * more context can fill it.
 */
import { getValue, isGiven, isObject, type PlainObject } from './objects';
import { toDisplayString } from './text';

type Test = (value: unknown) => boolean;
/** Blanks are cut off afterwards: an expression that looks for them, too, takes its time with thousands of them. */
const PLACEHOLDER = /\{\{([^{}]*)\}\}/g;

const isPlain: Test = (value) => isGiven(value) && typeof value !== 'object';

/** Fills "{{a.b}}" by dotted path. `write` puts a value into the form that its surroundings take. */
export function fillPlaceholders(
  template: string,
  context: unknown,
  write: (text: string, position: number) => string,
  takes: Test = isGiven,
): string {
  return template.replace(PLACEHOLDER, (placeholder, path: string, position: number) => {
    const value = getValue(context, path.trim());
    return takes(value) ? write(toDisplayString(value), position) : placeholder;
  });
}

/** In URI mode the values are escaped, except an address that the text begins with. */
export function renderTemplate(template: string, context: unknown, uriMode = false, takes: Test = isGiven): string {
  const write = (text: string, position: number): string => (uriMode && position > 0 ? encodeURIComponent(text) : text);
  return fillPlaceholders(template, context, write, takes);
}

/** For texts that people read: a placeholder that nothing fills is left out. */
export function renderText(template: string, context: unknown): string {
  return withoutPlaceholders(renderTemplate(template, context));
}

/** Whether a field of this name holds an address, which is then rendered in URI mode. */
export function isUriKey(key: string): boolean {
  return /(?:^|[a-z_-])(?:uri|url|href)$/i.test(key);
}

/** An address under any name. Sentences can begin with one, too: what is filled there stays readable. */
const beginsAddress = (template: string): boolean =>
  /^(?:[a-z][a-z\d+.-]*:\/\/|(?:mailto|sms|tel):)[^\s?#]+(?:[?#]|$)/i.test(template.replace(PLACEHOLDER, 'x'));

interface RenderOptions {
  /** Members of these names are taken over as they are. */
  readonly ignoreKeys?: readonly string[];
}

/** A copy of any data with its texts written anew; the path names the members that a text lies in. */
function mapTexts(
  value: unknown,
  write: (text: string, path: readonly string[]) => string,
  ignored: readonly string[],
  path: readonly string[] = [],
): unknown {
  if (typeof value === 'string') return write(value, path);
  if (Array.isArray(value)) return value.map((item) => mapTexts(item, write, ignored, [...path, '']));
  if (!isObject(value)) return value;
  const members = Object.entries(value).map(([name, member]) => [
    name,
    ignored.includes(name) ? member : mapTexts(member, write, ignored, [...path, name]),
  ]);
  return Object.fromEntries(members);
}

/** The members of a query, which has no form for lists and records. */
const QUERY = 'qs';

/** A copy of any data with its texts rendered. */
export function renderObject(value: unknown, context: unknown, { ignoreKeys = [] }: RenderOptions = {}): unknown {
  const write = (text: string, path: readonly string[]): string => {
    const isAddress = isUriKey(path.at(-1) ?? '') || beginsAddress(text);
    return renderTemplate(text, context, isAddress, path.includes(QUERY) ? isPlain : isGiven);
  };
  return mapTexts(value, write, ignoreKeys);
}

/** A copy of any data without the placeholders that nothing has filled. */
export function withoutPlaceholders<T>(value: T, ignoreKeys: readonly string[] = []): T {
  return mapTexts(value, (text) => text.replace(PLACEHOLDER, ''), ignoreKeys) as T;
}

/** One context with the members of both; `extra` wins. Not deep: members are whole records. */
export function mergeTemplateContexts(base: PlainObject, extra: PlainObject): PlainObject {
  return { ...base, ...extra };
}

/** Names of the "{name}" placeholders of an address, in order. "?{qs}" marks the query and is none. */
export function extractUriPlaceholders(uri: string): string[] {
  return [...uri.matchAll(/\{([^{}]+)\}/g)].flatMap(([, name]) => (name && name !== 'qs' ? [name] : []));
}

/** Fills "{name}" and "{{name}}". Values go in as they are: whoever builds an address escapes them first. */
export function substituteUri(template: string, values: Readonly<PlainObject>): string {
  return template.replace(/\{\{([^{}]*)\}\}|\{([^{}]+)\}/g, (placeholder, double?: string, single?: string) => {
    const value = values[double?.trim() ?? single ?? ''];
    return isGiven(value) ? toDisplayString(value) : placeholder;
  });
}
