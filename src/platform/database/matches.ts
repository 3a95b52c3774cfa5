/** Asks a record in hand, or a plain copy of one, what a query asks the database: the same text, the same answer. */
import { type Condition, type Operand, type Operator, parseQuery } from './objects/query/parse';

interface Question {
  readonly args: readonly unknown[];
  /** What `$` stands for. */
  readonly record: unknown;
}

/** Asked of hundreds of records in a row, so that all that the text alone decides is decided once. */
type Ask = (subject: unknown, question: Question) => boolean;

const known = new Map<string, Ask>();

function read(query: string): Ask {
  const ask = known.get(query) ?? askOf(parseQuery(query));
  known.set(query, ask);
  return ask;
}

type Test<Given> = (value: unknown, given: Given) => boolean;

/** The path from `step` on. One through a list holds when any element does. */
function reach<Given>(value: unknown, path: readonly string[], step: number, test: Test<Given>, given: Given): boolean {
  const name = path[step];
  if (Array.isArray(value)) {
    if (name === '@count') return test(value.length, given);
    return value.some((one) => reach(one, path, step, test, given));
  }
  if (name === undefined) return test(value ?? null, given);
  const next: unknown = typeof value === 'object' && value !== null ? Reflect.get(value, name) : null;
  return reach(next, path, step + 1, test, given);
}

const resolve = <Given>(
  subject: unknown,
  { record }: Question,
  path: readonly string[],
  test: Test<Given>,
  given: Given,
): boolean => (path[0] === '$' ? reach(record, path, 1, test, given) : reach(subject, path, 0, test, given));

/** Times are compared as numbers, also with one that is given as text. */
const comparable = (value: unknown, other: unknown): unknown => {
  if (value instanceof Date) return value.getTime();
  return other instanceof Date && typeof value === 'string' ? Date.parse(value) : value;
};

const folded = (value: unknown): unknown => (typeof value === 'string' ? value.toLowerCase() : value);

type Comparison = (left: unknown, right: unknown) => boolean;

/** Nothing is smaller, bigger or part of nothing. */
const ofSomething =
  (compare: Comparison): Comparison =>
  (left, right) =>
    left !== null && right !== null && compare(left, right);

/** Of two numbers, or of two texts. */
const COMPARISONS: Readonly<Record<Exclude<Operator, 'IN'>, Comparison>> = {
  '==': (left, right) => left === right,
  '!=': (left, right) => left !== right,
  '<': ofSomething((left, right) => (left as number) < (right as number)),
  '<=': ofSomething((left, right) => (left as number) <= (right as number)),
  '>': ofSomething((left, right) => (left as number) > (right as number)),
  '>=': ofSomething((left, right) => (left as number) >= (right as number)),
  CONTAINS: ofSomething((left, right) => String(left).includes(String(right))),
  BEGINSWITH: ofSomething((left, right) => String(left).startsWith(String(right))),
};

const isAmong = (value: unknown, values: Iterable<unknown>): boolean =>
  [...values].some((one) => comparable(one, value) === comparable(value, one));

function comparisonOf(operator: Operator, ignoreCase: boolean): Comparison {
  const compare = COMPARISONS[operator === 'IN' ? '==' : operator];
  const comparison: Comparison = ignoreCase
    ? (one, other) => compare(folded(comparable(one, other)), folded(comparable(other, one)))
    : (one, other) => compare(comparable(one, other), comparable(other, one));
  if (operator !== 'IN') return comparison;
  return (one, other) => (Array.isArray(other) || other instanceof Set ? isAmong(one, other) : comparison(one, other));
}

/** What doesn't depend on the record. */
const givenBy = (operand: Exclude<Operand, { path: unknown }>, { args }: Question): unknown =>
  ('literal' in operand ? operand.literal : args[operand.argument]) ?? null;

function askOf(condition: Condition): Ask {
  if ('always' in condition) return () => condition.always;
  if ('all' in condition) {
    const parts = condition.all.map(askOf);
    return (subject, question) => parts.every((part) => part(subject, question));
  }
  if ('any' in condition) {
    const parts = condition.any.map(askOf);
    return (subject, question) => parts.some((part) => part(subject, question));
  }
  if ('not' in condition) {
    const part = askOf(condition.not);
    return (subject, question) => !part(subject, question);
  }
  if ('some' in condition) {
    const where = askOf(condition.where);
    const holds: Test<Question> = (one, question) => one !== null && where(one, question);
    return (subject, question) => resolve(subject, question, condition.some, holds, question);
  }
  const { left, right, operator, ignoreCase } = condition;
  const compare = comparisonOf(operator, ignoreCase);
  if (!('path' in right)) {
    if (!('path' in left)) return (_, question) => compare(givenBy(left, question), givenBy(right, question));
    return (subject, question) => resolve(subject, question, left.path, compare, givenBy(right, question));
  }
  const isComparedWith: Comparison = (other, one) => compare(one, other);
  if (!('path' in left)) {
    return (subject, question) => resolve(subject, question, right.path, isComparedWith, givenBy(left, question));
  }
  return (subject, question) => {
    const test = (one: unknown) => resolve(subject, question, right.path, isComparedWith, one);
    return resolve(subject, question, left.path, test, undefined);
  };
}

export const matches = (record: object, query: string, ...args: unknown[]): boolean =>
  read(query)(record, { args, record });
