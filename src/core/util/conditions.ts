/** Conditions as brands write them for the server's database, tried on facts of the phone. */
import sift from 'sift';
import { isObject, type PlainObject } from './objects';

/** "$where" would run a text from the server as code: it matches nothing. */
const WITHOUT_CODE: Parameters<typeof sift>[1] = {
  operations: {
    $where: () => ({ keep: false, done: false, propop: true, reset: () => undefined, next: () => undefined }),
  },
};

/** For a condition that is tried on many facts. An empty one, or none, matches everything. It may come as text. */
export function matcherOf(condition: unknown): (facts: PlainObject) => boolean {
  const query: unknown = typeof condition === 'string' ? JSON.parse(condition) : condition;
  return sift<PlainObject>(isObject(query) ? query : {}, WITHOUT_CODE);
}

export const matchesCondition = (condition: unknown, facts: PlainObject): boolean => matcherOf(condition)(facts);
