import type { PlainObject } from '@/core/util/objects';
import type { JsonSchema } from './jsonSchema';

/** What the fields of a schema start with; null is a value, too. */
export const extractSchemaDefaults = (schema: JsonSchema | undefined): PlainObject =>
  Object.fromEntries(
    Object.entries(schema?.properties ?? {}).flatMap(([name, property]) =>
      property?.default === undefined ? [] : [[name, property.default]],
    ),
  );
