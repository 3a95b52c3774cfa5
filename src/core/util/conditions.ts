/** Conditions as brands write them for the server's database, tried on facts of the phone. */
import sift, { $regex } from 'sift';
import { isObject, type PlainObject } from './objects';
import { readPattern } from './patterns';

/** "$where" would run a text from the server as code: it matches nothing. */
const WITHOUT_CODE: Parameters<typeof sift>[1] = {
  operations: {
    $regex: (pattern: string, query: PlainObject, options: Parameters<typeof $regex>[2]) => {
      readPattern(pattern, query.$options as string | undefined);
      return $regex(pattern, query, options);
    },
    $where: () => ({ keep: false, done: false, propop: true, reset: () => undefined, next: () => undefined }),
  },
};

type Matcher = (facts: PlainObject) => boolean;

/** Making one takes longer than asking it. */
const matchers = new WeakMap<object, Matcher>();

/** For a condition that is tried on many facts. An empty one, or none, matches everything. It may come as text. */
export function matcherOf(condition: unknown): Matcher {
  const query: unknown = typeof condition === 'string' ? JSON.parse(condition) : condition;
  if (!isObject(query) || Object.keys(query).length === 0) return () => true;
  const known = matchers.get(query);
  if (known) return known;
  const matcher = sift<PlainObject>(query, WITHOUT_CODE);
  matchers.set(query, matcher);
  return matcher;
}

export const matchesCondition = (condition: unknown, facts: PlainObject): boolean => matcherOf(condition)(facts);
