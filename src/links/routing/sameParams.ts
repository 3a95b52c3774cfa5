import { isObject } from '@/core/util/objects';

/** They differ from request to request and say nothing of the target. */
const NOISE: ReadonlySet<string> = new Set([
  'timestamp',
  '_',
  'widgetContext',
  'metadata',
  'correlationId',
  'eventId',
  'source',
  'directNav',
  'presentationStyle',
]);

const isNested = (value: unknown): value is object => isObject(value) || Array.isArray(value);

/** Whether two sets of parameters lead to the same place. */
export function sameParams(one: object = {}, other: object = {}): boolean {
  const [ours, theirs] = [one, other].map(
    (params) => new Map(Object.entries(params).filter(([key]) => !NOISE.has(key))),
  );
  if (!ours || !theirs || ours.size !== theirs.size) return false;
  return [...ours].every(([key, value]) => {
    const counterpart = theirs.get(key);
    if (!theirs.has(key)) return false;
    return isNested(value) && isNested(counterpart) ? sameParams(value, counterpart) : value === counterpart;
  });
}
