/** Form values as they are compared and sent. */
import { isObject, type PlainObject } from '@/core/util/objects';
import { isSameValue } from '@/core/util/sameValue';

/** The member of a form's values that holds the warnings of its last check: no answer. */
export const WARNINGS_KEY = '__warnings';

/** What somebody said with a value. An emptied entry says as little as one that was never filled, in a record too. */
export function normalizeForDirtyCheck(value: unknown): unknown {
  if (value === null || value === '' || (Array.isArray(value) && value.length === 0)) return undefined;
  if (!isObject(value)) return value;
  const said = Object.entries(value)
    .filter(([name]) => name !== WARNINGS_KEY)
    .map(([name, member]) => [name, normalizeForDirtyCheck(member)] as const)
    .filter(([, member]) => member !== undefined);
  return said.length > 0 ? Object.fromEntries(said) : undefined;
}

/** Whether there is something to save, or to lose. */
export const hasFormValueChanges = (current: unknown, initial: unknown): boolean =>
  !isSameValue(normalizeForDirtyCheck(current), normalizeForDirtyCheck(initial));

export const isSameAnswer = (one: unknown, other: unknown): boolean => !hasFormValueChanges(one, other);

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
