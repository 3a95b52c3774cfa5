/** What the app itself checks of a schema: formats, ages and the order of two dates. */

import { isValidDate, parseValueToDate } from '@/core/time/dateValues';
import { formatDateTime } from '@/core/time/formatDateTime';
import { isObject } from '@/core/util/objects';
import { isEmail } from '@/core/util/text';
import { isUrl } from '@/core/util/url';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import { isValidName } from '@/settings/person/names';
import type { SchemaFault } from './schemaValidator';

/** Any other format says nothing here. */
const FORMATS: Readonly<Partial<Record<string, (text: string) => boolean>>> = {
  email: (text) => isEmail(text.trim()),
  name: isValidName,
  uri: isUrl,
  url: isUrl,
  date: (text) => isValidDate(parseValueToDate(text)),
  'date-time': (text) => isValidDate(parseValueToDate(text)),
};

export const fitsFormat = (format: string, value: unknown): boolean =>
  typeof value !== 'string' || !Object.hasOwn(FORMATS, format) || FORMATS[format]?.(value) !== false;

/** Full years; whoever was born on the 29th of February has a birthday in March of other years. */
function ageOf(birth: Date, now = new Date()): number {
  const hadBirthday = now >= new Date(now.getFullYear(), birth.getMonth(), birth.getDate());
  return now.getFullYear() - birth.getFullYear() - (hadBirthday ? 0 : 1);
}

type Check = (schema: JsonSchema, value: unknown, above: readonly unknown[]) => Omit<SchemaFault, 'path'> | null;

const checkFormat: Check = ({ format }, value) =>
  !format || fitsFormat(format, value) ? null : { keyword: 'format', limit: format };

const checkAge: Check = ({ birthDate }, value) => {
  const birth = birthDate && parseValueToDate(value);
  if (!birth) return null;
  const { minAge = 0, maxAge = Number.POSITIVE_INFINITY } = birthDate;
  const age = ageOf(birth);
  if (age < minAge) return { keyword: 'minAge', limit: minAge };
  return age > maxAge ? { keyword: 'maxAge', limit: maxAge } : null;
};

/** The pointer's number says how many levels to go up: "1/startTime" is a neighbour. */
const checkOrder: Check = ({ dateAfter }, value, above) => {
  const [levels = '', ...steps] = String(dateAfter?.$data ?? '').split('/');
  const base = above[Number(levels) - 1];
  const other = steps.reduce<unknown>((found, step) => (isObject(found) ? found[step] : undefined), base);
  const [date, earlier] = [value, other].map(parseValueToDate);
  if (!date || !earlier || formatDateTime(earlier).isBefore(date)) return null;
  return { keyword: 'dateAfter', limit: dateAfter?.label };
};

const CHECKS = [checkFormat, checkAge, checkOrder];

/** `above` holds the values around this one, the nearest first. */
export function findOwnFaults(
  schema: JsonSchema,
  value: unknown,
  path: readonly string[] = [],
  above: readonly unknown[] = [],
): SchemaFault[] {
  if (value === undefined || value === null) return [];
  const here = CHECKS.flatMap((check) => check(schema, value, above) ?? []).map((fault) => ({ ...fault, path }));
  const below = (name: string, member: JsonSchema | undefined, inner: unknown) =>
    isObject(member) ? findOwnFaults(member, inner, [...path, name], [value, ...above]) : [];
  if (Array.isArray(value)) {
    return [...here, ...value.flatMap((item, index) => below(String(index), schema.items, item))];
  }
  const properties = isObject(value) ? Object.entries(schema.properties ?? {}) : [];
  return [...here, ...properties.flatMap(([name, member]) => below(name, member, isObject(value) && value[name]))];
}
