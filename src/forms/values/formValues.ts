/** Form values as they are compared and sent. */
import { isObject, type PlainObject } from '@/core/util/objects';

function inOrder(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(inOrder);
  if (!isObject(value)) return value;
  return Object.fromEntries(
    Object.keys(value)
      .sort()
      .map((key) => [key, inOrder(value[key])]),
  );
}

/** True also for records with the same members in another order, and for a date and its text. */
export const isSameValue = (one: unknown, other: unknown): boolean =>
  one === other || JSON.stringify(inOrder(one)) === JSON.stringify(inOrder(other));

/** What somebody said with a value. An emptied entry says as little as one that was never filled, in a record too. */
function answerOf(value: unknown): unknown {
  if (value === null || value === '' || (Array.isArray(value) && value.length === 0)) return undefined;
  if (!isObject(value)) return value;
  const members = Object.entries(value).map(([name, member]) => [name, answerOf(member)] as const);
  const said = members.filter(([, member]) => member !== undefined);
  return said.length > 0 ? Object.fromEntries(said) : undefined;
}

export const isSameAnswer = (one: unknown, other: unknown): boolean => isSameValue(answerOf(one), answerOf(other));

/** The warnings that a form keeps among its values are no answers. */
const WARNINGS = '__warnings';

/** As it counts for changes that nobody has saved: only a missing value, null and an empty text are the same. */
export function normalizeForDirtyCheck(value: unknown): unknown {
  if (value === null || value === '') return undefined;
  if (Array.isArray(value)) return value.map(normalizeForDirtyCheck);
  if (!isObject(value)) return value;
  const members = Object.entries(value).filter(([name]) => name !== WARNINGS);
  return Object.fromEntries(members.map(([name, member]) => [name, normalizeForDirtyCheck(member)]));
}

/** Stricter than `isSameAnswer`, for which an empty list says nothing. */
export const hasFormValueChanges = (current: unknown, initial: unknown): boolean =>
  !isSameValue(normalizeForDirtyCheck(current), normalizeForDirtyCheck(initial));

/** A copy without members that say nothing. Lists stay, also empty ones; what lies deeper stays as it is. */
export function cleanValues(
  values: Readonly<PlainObject>,
  { keepEmptyStrings = false }: { keepEmptyStrings?: boolean } = {},
): PlainObject {
  const says = (value: unknown): boolean => {
    if (value === null || value === undefined) return false;
    if (value === '') return keepEmptyStrings;
    return !isObject(value) || Object.keys(value).length > 0;
  };
  return Object.fromEntries(Object.entries(values).filter(([, value]) => says(value)));
}
