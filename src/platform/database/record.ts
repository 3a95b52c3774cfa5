/** Record objects: thin handles whose properties read the row behind them. */
import type { SqlValue } from './driver';
import { isDocument, isStructured, type Property, type Shape } from './shape';

/** A stored row, shared by every record object that shows it. */
export interface Row {
  /** Column values by property index, documents perhaps missing; null until someone reads the row. */
  values: SqlValue[] | null;
  /** What callers hold of the columns with JSON or links, by property index. */
  held: unknown[] | null;
  readonly isValid: boolean;
  load(): SqlValue[];
  /** The stored value of any column, a document included. */
  stored(property: Property): SqlValue;
  /** The live value of a column with JSON or a link. */
  open(property: Property): unknown;
  assign(property: Property, value: unknown): void;
}

const ROW = Symbol('row');

export const rowOf = (record: object): Row | undefined => (record as { [ROW]?: Row })[ROW];

interface Handle {
  readonly [ROW]: Row;
}

export type RecordClass = new (row: Row) => object;

/** Accessors sit on the prototype: made once a type, and faster to read than a proxy. */
export function buildRecordClass(shape: Shape): RecordClass {
  class StoredObject {
    constructor(row: Row) {
      Object.defineProperty(this, ROW, { value: row });
    }

    isValid(): boolean {
      return rowOf(this)?.isValid === true;
    }

    objectType(): string {
      return shape.name;
    }

    toJSON(): Record<string, unknown> {
      return toPlain(this, shape);
    }
  }
  for (const property of shape.properties) {
    Object.defineProperty(StoredObject.prototype, property.name, {
      enumerable: true,
      configurable: true,
      get: readerOf(property),
      set(this: Handle, value: unknown) {
        this[ROW].assign(property, value);
      },
    });
  }
  return StoredObject;
}

function readerOf(property: Property): (this: Handle) => unknown {
  const { index, kind } = property;
  if (isStructured(property) || kind === 'link') {
    return function () {
      const row = this[ROW];
      return row.held?.[index] ?? row.open(property);
    };
  }
  if (isDocument(property)) {
    return function () {
      return this[ROW].stored(property);
    };
  }
  if (kind === 'date') {
    return function () {
      const time = (this[ROW].values ?? this[ROW].load())[index];
      return typeof time === 'number' ? new Date(time) : null;
    };
  }
  if (kind === 'bool') {
    return function () {
      const flag = (this[ROW].values ?? this[ROW].load())[index] ?? null;
      return flag === null ? null : flag === 1;
    };
  }
  return function () {
    return (this[ROW].values ?? this[ROW].load())[index] ?? null;
  };
}

function toPlain(value: object, shape: Shape): Record<string, unknown> {
  const source = value as Record<string, unknown>;
  return Object.fromEntries(
    shape.properties.map((property) => [property.name, toPlainValue(property, source[property.name])]),
  );
}

function toPlainValue({ target }: Property, value: unknown): unknown {
  if (Array.isArray(value)) return value.map((element) => (target && element ? toPlain(element, target) : element));
  return target && typeof value === 'object' && value !== null ? toPlain(value, target) : value;
}
