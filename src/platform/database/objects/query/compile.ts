/**
 * Turns conditions into SQL. Names come from the schema and values are bound, so that
 * nothing in a query text or an argument can become SQL.
 */
import type { SqlValue } from '../../driver';
import type { Property, Shape } from '../shape';
import { type Condition, type Operand, type Operator, parseQuery } from './parse';
import { toPattern } from './pattern';

export interface Filter {
  readonly text: string;
  readonly args: readonly unknown[];
}

export interface SortKey {
  readonly path: string;
  readonly descending: boolean;
}

export interface Selection {
  /** Answers the ids of the selected rows, in order. */
  readonly sql: string;
  /** The same, of those rows only whose ids are bound last, as a JSON list. */
  readonly sqlAmong: string;
  bind(filters: readonly Filter[]): SqlValue[];
  /** Indexes of the own properties that decide which records are selected, and where they stand. */
  readonly reads: ReadonlySet<number>;
  /** Other record types that are looked into. */
  readonly linkedTypes: ReadonlySet<string>;
}

/** Gives the value that a linked record stands for in a comparison. */
type KeyOf = (value: object) => SqlValue;

/** Where a value is found: a column, or a place inside its JSON. */
interface Place {
  readonly column: string;
  readonly inside: readonly string[];
}

type Binder = (filters: readonly Filter[]) => SqlValue;
/** Builds a condition around an expression and the property that it reads, if any. */
type Around = (expression: string, property: Property | null) => string;

/** What the names of a condition belong to: the record, or an element of one of its lists. */
interface Scope {
  readonly owner: Shape;
  readonly at: (property: Property) => Place;
}

export const quote = (name: string): string => `"${name.replaceAll('"', '""')}"`;

const jsonPath = (names: readonly string[]): string =>
  `'$${names.map((name) => `."${name.replaceAll("'", "''")}"`).join('')}'`;

const MIRRORED: Partial<Record<Operator, Operator>> = {
  '==': '==',
  '!=': '!=',
  '<': '>',
  '<=': '>=',
  '>': '<',
  '>=': '<=',
  // "$0 IN tags.user" asks whether an element equals the argument.
  IN: '==',
};

const SQL_OPERATORS: Partial<Record<Operator, string>> = { '==': 'IS', '!=': 'IS NOT' };

export function compileSelection(
  shape: Shape,
  /** Name of a record type's table, quoted. */
  tableOf: (type: string) => string,
  texts: readonly string[],
  sorting: readonly SortKey[],
  keyOf: KeyOf,
): Selection {
  const binders: Binder[] = [];
  const reads = new Set<number>();
  const linkedTypes = new Set<string>();
  let aliases = 0;

  const expressionAt = ({ column, inside }: Place): string =>
    inside.length === 0 ? column : `json_extract(${column}, ${jsonPath(inside)})`;
  const jsonAt = ({ column, inside }: Place): string =>
    inside.length === 0 ? column : `${column}, ${jsonPath(inside)}`;
  const columnOf = (alias: string, property: Property): Place => ({
    column: `${alias}.${quote(property.name)}`,
    inside: [],
  });

  /** Follows the rest of a path from a record or object; lists and links open a scope of their own. */
  function follow(owner: Shape, at: (property: Property) => Place, names: readonly string[], around: Around): string {
    const [name = '', ...rest] = names;
    const property = owner.byName.get(name);
    if (!property) throw new Error(`'${owner.name}' has no property '${name}'`);
    if (owner === shape) reads.add(property.index);
    const place = at(property);
    const target = property.target;

    if (property.isList) {
      const element = `e${aliases++}`;
      const elements = `json_each(${jsonAt(place)}) AS ${element}`;
      const join = property.kind === 'link' && target ? linkTo(target, `${element}.value`) : null;
      const from = join ? `${elements} JOIN ${join.source}` : elements;
      if (rest[0] === '@count') {
        return around(
          join ? `(SELECT count(*) FROM ${from})` : `coalesce(json_array_length(${jsonAt(place)}), 0)`,
          null,
        );
      }
      const inner = join
        ? reach(target, join.at, rest, `${element}.value`, property, around)
        : reach(
            target,
            ({ name: inside }) => ({ column: `${element}.value`, inside: [inside] }),
            rest,
            `${element}.value`,
            property,
            around,
          );
      return `EXISTS (SELECT 1 FROM ${from} WHERE ${inner})`;
    }
    if (property.kind === 'link' && target && rest.length > 0) {
      const join = linkTo(target, expressionAt(place));
      // An absent record reads as one whose properties are all null.
      return `EXISTS (SELECT 1 FROM (SELECT 1) LEFT JOIN ${join.source} WHERE ${follow(target, join.at, rest, around)})`;
    }
    const deeper = ({ name: inside }: Property): Place => ({ ...place, inside: [...place.inside, inside] });
    return reach(target, deeper, rest, expressionAt(place), property, around);
  }

  /** The value itself where the path ends, else its next property. */
  function reach(
    target: Shape | null,
    at: (property: Property) => Place,
    rest: readonly string[],
    expression: string,
    property: Property,
    around: Around,
  ): string {
    if (rest.length === 0) return around(expression, property);
    if (!target) throw new Error(`'${property.name}' has no property '${rest[0]}'`);
    return follow(target, at, rest, around);
  }

  function linkTo(target: Shape, key: string) {
    if (!target.primaryKey) throw new Error(`'${target.name}' has no key to be linked by`);
    const alias = `r${aliases++}`;
    linkedTypes.add(target.name);
    return {
      source: `${tableOf(target.name)} AS ${alias} ON ${alias}.${quote(target.primaryKey.name)} = ${key}`,
      at: (property: Property) => columnOf(alias, property),
    };
  }

  const ownColumn = (property: Property) => columnOf('t', property);
  const record: Scope = { owner: shape, at: ownColumn };

  /** Inside the conditions on an element, `$` is the record. */
  const resolve = ({ owner, at }: Scope, [first = '', ...rest]: readonly string[], around: Around): string =>
    first === '$' ? follow(shape, ownColumn, rest, around) : follow(owner, at, [first, ...rest], around);

  function compile(condition: Condition, filterIndex: number, scope = record): string {
    const bindValue = (operand: Operand, convert: (value: unknown) => SqlValue): string => {
      if ('literal' in operand) binders.push(() => convert(operand.literal));
      else if ('argument' in operand)
        binders.push((filters) => convert(argumentOf(filters[filterIndex], operand.argument)));
      return `?${binders.length}`;
    };

    if ('always' in condition) return condition.always ? '1' : '0';
    if ('all' in condition) return `(${condition.all.map((part) => compile(part, filterIndex, scope)).join(' AND ')})`;
    if ('any' in condition) return `(${condition.any.map((part) => compile(part, filterIndex, scope)).join(' OR ')})`;
    // In SQL a comparison with null is neither true nor false, and so is its opposite.
    if ('not' in condition) return `NOT coalesce(${compile(condition.not, filterIndex, scope)}, 0)`;
    if ('some' in condition) {
      return resolve(scope, condition.some, (column, property) => {
        const { target } = property ?? {};
        if (property?.kind !== 'embedded' || !target) throw new Error(`'${condition.some.join('.')}' holds no objects`);
        return compile(condition.where, filterIndex, {
          owner: target,
          at: ({ name }) => ({ column, inside: [name] }),
        });
      });
    }

    const { left, right, ignoreCase } = condition;
    if (!('path' in left)) {
      const operator = MIRRORED[condition.operator];
      if (!('path' in right) || !operator) throw new Error('A comparison needs a property on its left');
      return compile({ operator, ignoreCase, left: right, right: left }, filterIndex, scope);
    }
    const { operator } = condition;
    return resolve(scope, left.path, (expression, property) => {
      if ('path' in right) {
        if (!MIRRORED[operator] || operator === 'IN') throw new Error(`${operator} takes a value, not a property`);
        return resolve(scope, right.path, (other) => `${expression} ${SQL_OPERATORS[operator] ?? operator} ${other}`);
      }
      const convert = (value: unknown) => toComparable(value, property, keyOf);
      if (operator === 'IN') {
        const list = bindValue(right, (values) => {
          if (!isIterable(values)) throw new Error('IN takes a list');
          return JSON.stringify([...values].map(convert));
        });
        return `${expression} IN (SELECT value FROM json_each(${list}))`;
      }
      if (operator === 'CONTAINS' || operator === 'BEGINSWITH' || ignoreCase) {
        const pattern = bindValue(right, (value) => toPattern(value, operator, ignoreCase));
        return operator === '!=' ? `NOT coalesce(${expression} GLOB ${pattern}, 0)` : `${expression} GLOB ${pattern}`;
      }
      return `${expression} ${SQL_OPERATORS[operator] ?? operator} ${bindValue(right, convert)}`;
    });
  }

  const where = texts.map((text, index) => compile(parseQuery(text), index)).join(' AND ');
  const orderBy = sorting.map(({ path, descending }) =>
    follow(shape, ownColumn, path.split('.'), (expression) => (descending ? `${expression} DESC` : expression)),
  );
  const from = `SELECT t."$row" FROM ${tableOf(shape.name)} AS t WHERE ${where || '1'}`;
  const order = `ORDER BY ${[...orderBy, 't."$row"'].join(', ')}`;
  return {
    sql: `${from} ${order}`,
    sqlAmong: `${from} AND t."$row" IN (SELECT value FROM json_each(?${binders.length + 1})) ${order}`,
    bind: (filters) => binders.map((bind) => bind(filters)),
    reads,
    linkedTypes,
  };
}

function argumentOf(filter: Filter | undefined, index: number): unknown {
  if (!filter || index >= filter.args.length)
    throw new Error(`The query has no argument for $${index}: ${filter?.text}`);
  return filter.args[index];
}

const isIterable = (value: unknown): value is Iterable<unknown> =>
  typeof value === 'object' && value !== null && Symbol.iterator in value;

function toComparable(value: unknown, property: Property | null, keyOf: KeyOf): SqlValue {
  if (value === null || value === undefined) return null;
  if (value instanceof Date) return value.getTime();
  if (typeof value === 'boolean') return value ? 1 : 0;
  if (typeof value === 'string') return property?.kind === 'date' ? Date.parse(value) : value;
  if (typeof value === 'number') return value;
  if (typeof value === 'object') return keyOf(value);
  throw new Error(`A query cannot compare with a ${typeof value}`);
}
