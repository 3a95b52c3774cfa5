/** Record objects: thin handles whose properties read the row behind them. */
import type { SqlValue } from '../driver';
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

class StoredObject {
  readonly #row: Row;

  constructor(row: Row) {
    this.#row = row;
  }

  static rowOf(record: StoredObject): Row {
    return record.#row;
  }

  static isStored(value: object): value is StoredObject {
    return #row in value;
  }

  isValid(): boolean {
    return this.#row.isValid;
  }
}

const { rowOf: rowBehind } = StoredObject;

/** The row behind a record object; nothing for any other object. */
export const rowOf = (value: object): Row | undefined => (StoredObject.isStored(value) ? rowBehind(value) : undefined);

type RecordClass = new (row: Row) => object;

/** Accessors sit on the prototype: made once a type, and faster to read than a proxy. */
export function buildRecordClass(shape: Shape): RecordClass {
  class TypedObject extends StoredObject {
    objectType(): string {
      return shape.name;
    }

    toJSON(): Record<string, unknown> {
      return toPlain(this, shape);
    }
  }
  for (const property of shape.properties) {
    Object.defineProperty(TypedObject.prototype, property.name, {
      enumerable: true,
      configurable: true,
      get: readerOf(property),
      set(this: StoredObject, value: unknown) {
        rowBehind(this).assign(property, value);
      },
    });
  }
  shape.extend?.(TypedObject.prototype);
  return TypedObject;
}

function readerOf(property: Property): (this: StoredObject) => unknown {
  const { index, kind } = property;
  if (kind === 'link') {
    return function () {
      return rowBehind(this).open(property);
    };
  }
  if (isStructured(property)) {
    return function () {
      const row = rowBehind(this);
      return row.held?.[index] ?? row.open(property);
    };
  }
  if (isDocument(property)) {
    return function () {
      return rowBehind(this).stored(property);
    };
  }
  const read = (record: StoredObject) => {
    const row = rowBehind(record);
    return (row.values ?? row.load())[index] ?? null;
  };
  if (kind === 'date') {
    return function () {
      const time = read(this);
      return typeof time === 'number' ? new Date(time) : null;
    };
  }
  if (kind === 'bool') {
    return function () {
      const flag = read(this);
      return flag === null ? null : flag === 1;
    };
  }
  return function () {
    return read(this);
  };
}

function toPlain(value: object, shape: Shape): Record<string, unknown> {
  const source = value as Record<string, unknown>;
  return Object.fromEntries(
    shape.properties.map((property) => [property.name, toPlainValue(property, source[property.name])]),
  );
}

function toPlainValue(property: Property, value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (value instanceof Date) return new Date(value);
  if (Array.isArray(value)) return value.map((element) => toPlainValue(property, element));
  if (property.target) return toPlain(value, property.target);
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, toPlainValue(property, inner)]));
}
