import type { JsonSchema } from './jsonSchema';

const memberOf = (schema: JsonSchema | undefined, step: string): JsonSchema | undefined => {
  if (/^\d+$/.test(step) && schema?.items) return schema.items;
  const properties = schema?.properties;
  return properties && Object.hasOwn(properties, step) ? properties[step] : undefined;
};

/** Where "nothing" is an answer, as for a gender, a field can stay empty although its form wants it. */
export function isMandatory(parent: JsonSchema | undefined, name: string): boolean {
  const takesNull = [memberOf(parent, name)?.type].flat().includes('null');
  return !takesNull && (parent?.required?.includes(name) ?? false);
}

/** What a form's schema says of one field ("phones.2.number"), and whether it must be filled in. */
export function findFieldSchema(
  schema: JsonSchema | undefined,
  name: string,
): { readonly schema?: JsonSchema; readonly required: boolean } {
  const steps = name.split('.');
  const last = steps.pop() ?? '';
  const parent = steps.reduce<JsonSchema | undefined>(memberOf, schema);
  return { schema: memberOf(parent, last), required: isMandatory(parent, last) };
}
