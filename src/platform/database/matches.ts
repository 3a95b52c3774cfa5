/** Asks a record in hand, or a plain copy of one, what a query asks the database: the same text, the same answer. */
import { type Condition, type Operand, parseQuery } from './objects/query/parse';

type Test = (value: unknown) => boolean;

interface Question {
  readonly args: readonly unknown[];
  /** What `$` stands for. */
  readonly record: unknown;
}

const parsed = new Map<string, Condition>();

function read(query: string): Condition {
  const known = parsed.get(query) ?? parseQuery(query);
  parsed.set(query, known);
  return known;
}

/** The path from `step` on. One through a list holds when any element does. */
function reach(value: unknown, path: readonly string[], step: number, test: Test): boolean {
  const name = path[step];
  if (Array.isArray(value)) {
    return name === '@count' ? test(value.length) : value.some((one) => reach(one, path, step, test));
  }
  if (name === undefined) return test(value ?? null);
  return reach(typeof value === 'object' && value !== null ? Reflect.get(value, name) : null, path, step + 1, test);
}

const resolve = (subject: unknown, { record }: Question, path: readonly string[], test: Test): boolean =>
  path[0] === '$' ? reach(record, path, 1, test) : reach(subject, path, 0, test);

function ask(subject: unknown, question: Question, operand: Operand, test: Test): boolean {
  if ('path' in operand) return resolve(subject, question, operand.path, test);
  return test(('literal' in operand ? operand.literal : question.args[operand.argument]) ?? null);
}

/** Times are compared as numbers, also with one that is given as text. */
const comparable = (value: unknown, other: unknown): unknown => {
  if (value instanceof Date) return value.getTime();
  return other instanceof Date && typeof value === 'string' ? Date.parse(value) : value;
};

const folded = (value: unknown): unknown => (typeof value === 'string' ? value.toLowerCase() : value);

function compares({ operator, ignoreCase }: Extract<Condition, { operator: string }>, one: unknown, other: unknown) {
  let left = comparable(one, other);
  let right = comparable(other, one);
  if (ignoreCase) [left, right] = [folded(left), folded(right)];
  if (operator === '==') return left === right;
  if (operator === '!=') return left !== right;
  if (operator === 'IN') return Array.isArray(other) || other instanceof Set ? isAmong(one, other) : left === right;
  // Nothing is smaller, bigger or part of nothing.
  if (left === null || right === null) return false;
  if (operator === 'CONTAINS') return String(left).includes(String(right));
  if (operator === 'BEGINSWITH') return String(left).startsWith(String(right));
  // Both are numbers, or both texts.
  const [small, big] = operator.startsWith('<') ? [left, right] : [right, left];
  return operator.endsWith('=') ? (small as number) <= (big as number) : (small as number) < (big as number);
}

const isAmong = (value: unknown, values: Iterable<unknown>): boolean =>
  [...values].some((one) => comparable(one, value) === comparable(value, one));

function holds(condition: Condition, subject: unknown, question: Question): boolean {
  if ('always' in condition) return condition.always;
  if ('all' in condition) return condition.all.every((part) => holds(part, subject, question));
  if ('any' in condition) return condition.any.some((part) => holds(part, subject, question));
  if ('not' in condition) return !holds(condition.not, subject, question);
  if ('some' in condition) {
    return resolve(subject, question, condition.some, (one) => one !== null && holds(condition.where, one, question));
  }
  return ask(subject, question, condition.left, (left) =>
    ask(subject, question, condition.right, (right) => compares(condition, left, right)),
  );
}

export const matches = (record: object, query: string, ...args: unknown[]): boolean =>
  holds(read(query), record, { args, record });
