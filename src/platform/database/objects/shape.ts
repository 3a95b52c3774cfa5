/** Schemas in the one form that the rest of the database reads. */
import type { ObjectSchema, PropertyDefinition } from '../types';

const SCALARS = ['string', 'int', 'float', 'double', 'decimal128', 'bool', 'date', 'mixed'] as const;
type Scalar = (typeof SCALARS)[number];

export interface Property {
  readonly name: string;
  /** A scalar's type, an object stored in its owner, or another record. */
  readonly kind: Scalar | 'embedded' | 'link';
  /** Schema of an embedded object or a linked record. */
  readonly target: Shape | null;
  readonly isList: boolean;
  readonly isOptional: boolean;
  readonly isIndexed: boolean;
  readonly initial: unknown;
  /** What each element of a list is; an element may be empty where the list itself may not. */
  readonly element: Property | null;
  /** Position of its value in a stored row; the row's id comes before them all. */
  readonly index: number;
}

/** A schema as the database reads it; its properties are looked at when the first record needs them. */
export interface Shape {
  readonly name: string;
  readonly isEmbedded: boolean;
  readonly properties: readonly Property[];
  readonly byName: ReadonlyMap<string, Property>;
  readonly primaryKey: Property | null;
  /** The properties in the order of a stored row. */
  readonly stored: readonly Property[];
  readonly extend?: (prototype: object) => void;
}

const isScalar = (type: string): type is Scalar => (SCALARS as readonly string[]).includes(type);

/** Whether a property's value is JSON text in its column. */
export const isStructured = ({ kind, isList }: Property): boolean => isList || kind === 'embedded' || kind === 'mixed';

/**
 * Texts whose name starts with an underscore: whole documents, by this app's custom. They
 * stand last in a row and are read only when somebody asks for them.
 */
export const isDocument = ({ kind, isList, isIndexed, name }: Property): boolean =>
  kind === 'string' && !isList && !isIndexed && name.startsWith('_');

/** Short values first: a search then reads less of each row. */
const rankOf = (property: Property): number => {
  if (isDocument(property)) return 3;
  if (isStructured(property)) return 2;
  return property.kind === 'string' ? 1 : 0;
};

const withoutMark = (text: string, mark: string): string => (text.endsWith(mark) ? text.slice(0, -mark.length) : text);

/** Takes "string?", "Card[]", "string?[]" and the long forms apart. */
function readDefinition(definition: PropertyDefinition) {
  const options = typeof definition === 'string' ? { type: definition } : definition;
  const { type, objectType = '', optional, indexed, default: initial } = options;
  const text = type === 'list' || type === 'object' ? objectType : type;
  const listed = withoutMark(text, '?');
  return {
    element: withoutMark(withoutMark(listed, '[]'), '?'),
    isList: type === 'list' || listed.endsWith('[]'),
    isOptional: optional === true || listed !== text,
    isIndexed: indexed === true,
    initial,
  };
}

type Writable<T> = { -readonly [K in keyof T]: T[K] };

class SchemaShape implements Shape {
  readonly name: string;
  readonly isEmbedded: boolean;
  private known: Pick<Shape, 'properties' | 'byName' | 'primaryKey' | 'stored'> | null = null;

  constructor(
    private readonly schema: ObjectSchema,
    private readonly shapes: ReadonlyMap<string, Shape>,
  ) {
    this.name = schema.name;
    this.isEmbedded = schema.embedded === true;
  }

  get extend() {
    return this.schema.extend;
  }

  get properties(): readonly Property[] {
    return this.read().properties;
  }

  get byName(): ReadonlyMap<string, Property> {
    return this.read().byName;
  }

  get primaryKey(): Property | null {
    return this.read().primaryKey;
  }

  get stored(): readonly Property[] {
    return this.read().stored;
  }

  private read() {
    if (this.known) return this.known;
    const { properties: definitions, primaryKey: keyName } = this.schema;
    const properties = Object.entries(definitions).map(([name, definition]) => this.readProperty(name, definition));
    const stored = [...properties].sort((one, other) => rankOf(one) - rankOf(other));
    stored.forEach((property, position) => {
      property.index = position + 1;
    });
    const byName = new Map(properties.map((property) => [property.name, property]));
    const primaryKey = keyName ? byName.get(keyName) : null;
    if (primaryKey === undefined) throw new Error(`'${this.name}' has no property '${keyName}' to be its key`);
    this.known = { properties, byName, primaryKey, stored };
    return this.known;
  }

  private readProperty(name: string, definition: PropertyDefinition): Writable<Property> {
    const index = 0;
    const { element: type, ...rest } = readDefinition(definition);
    const target = isScalar(type) ? null : this.shapes.get(type);
    if (target === undefined) throw new Error(`'${this.name}.${name}' has the unknown type '${type}'`);
    const kind: Property['kind'] = isScalar(type) ? type : target?.isEmbedded ? 'embedded' : 'link';
    const property = {
      ...rest,
      name,
      index,
      kind,
      target,
      element: null,
      isOptional: rest.isOptional || target !== null,
    };
    if (!property.isList) return property;
    return { ...property, element: { ...property, isList: false, isOptional: true } };
  }
}

/** Works something out once for each list of schemas: an app has one list, and tests open it over and over. */
export function forEachList<T>(make: (schemas: readonly ObjectSchema[]) => T): (schemas: readonly ObjectSchema[]) => T {
  const made = new WeakMap<readonly ObjectSchema[], T>();
  return (schemas) => {
    const known = made.get(schemas);
    if (known !== undefined) return known;
    const value = make(schemas);
    made.set(schemas, value);
    return value;
  };
}

export const readSchemas = forEachList((schemas): ReadonlyMap<string, Shape> => {
  const shapes = new Map<string, Shape>();
  for (const schema of schemas) shapes.set(schema.name, new SchemaShape(schema, shapes));
  return shapes;
});

/** The stored form of the schemas; it tells whether a file's tables are those of this build. */
export const describeSchemas = forEachList((schemas): string =>
  JSON.stringify(
    schemas.map(({ name, embedded, primaryKey, properties }) => ({
      name,
      embedded,
      primaryKey,
      properties: Object.fromEntries(
        Object.entries(properties).map(([property, definition]) => [
          property,
          // A default counts for new records only, so a changed one leaves the tables as they are.
          typeof definition === 'string' ? definition : { ...definition, default: undefined },
        ]),
      ),
    })),
  ),
);
