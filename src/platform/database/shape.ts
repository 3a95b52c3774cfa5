/** Schemas in the one form that the rest of the database reads. */
import type { ObjectSchema, PropertyDefinition } from './types';

const SCALARS = ['string', 'int', 'float', 'double', 'decimal128', 'bool', 'date', 'mixed'] as const;
export type Scalar = (typeof SCALARS)[number];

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
  /** Position among the schema's properties, and of its value in a stored row. */
  readonly index: number;
}

export interface Shape {
  readonly name: string;
  readonly isEmbedded: boolean;
  readonly properties: readonly Property[];
  readonly byName: ReadonlyMap<string, Property>;
  readonly primaryKey: Property | null;
}

const isScalar = (type: string): type is Scalar => (SCALARS as readonly string[]).includes(type);

/** Whether a property's value is JSON text in its column. */
export const isStructured = ({ kind, isList }: Property): boolean => isList || kind === 'embedded' || kind === 'mixed';

/** Takes "string?", "Card[]", "string?[]" and the long forms apart. */
function readDefinition(definition: PropertyDefinition) {
  const {
    type,
    objectType,
    optional,
    indexed,
    default: initial,
  } = typeof definition === 'string' ? { type: definition } : definition;
  const isLongForm = type === 'list' || type === 'object';
  const text = isLongForm ? (objectType ?? '') : type;
  const element = text.replace(/\?$/, '').replace(/\[\]$/, '').replace(/\?$/, '');
  return {
    element,
    isList: type === 'list' || /\[\]\??$/.test(text),
    isOptional: optional === true || text.endsWith('?'),
    isIndexed: indexed === true,
    initial,
  };
}

export function readSchemas(schemas: readonly ObjectSchema[]): ReadonlyMap<string, Shape> {
  const shapes = new Map<string, Shape & { properties: Property[]; byName: Map<string, Property> }>();
  for (const { name, embedded } of schemas) {
    shapes.set(name, { name, isEmbedded: embedded === true, properties: [], byName: new Map(), primaryKey: null });
  }
  for (const schema of schemas) {
    const shape = shapes.get(schema.name);
    if (!shape) continue;
    for (const [name, definition] of Object.entries(schema.properties)) {
      const { element, ...rest } = readDefinition(definition);
      const target = shapes.get(element) ?? null;
      if (!target && !isScalar(element)) {
        throw new Error(`Property '${schema.name}.${name}' has the unknown type '${element}'`);
      }
      const kind = isScalar(element) ? element : target?.isEmbedded ? 'embedded' : 'link';
      const isReference = kind === 'embedded' || kind === 'link';
      const property: Property = {
        ...rest,
        name,
        kind,
        target,
        isOptional: rest.isOptional || isReference,
        index: shape.properties.length,
      };
      shape.properties.push(property);
      shape.byName.set(name, property);
    }
    if (!schema.primaryKey) continue;
    const primaryKey = shape.byName.get(schema.primaryKey);
    if (!primaryKey) throw new Error(`'${schema.name}' has no property '${schema.primaryKey}' to be its key`);
    Object.assign(shape, { primaryKey });
  }
  return shapes;
}

/** The stored form of the schemas; it tells whether a file's tables are those of this build. */
export const describeSchemas = (schemas: readonly ObjectSchema[]): string =>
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
  );
