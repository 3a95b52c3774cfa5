/** Judges all values of a form by its schema. */
import { logger } from '@/core/log/logger';
import { getValue, type PlainObject } from '@/core/util/objects';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import type { SoftValidator, SoftValidators } from '@/forms/inputs/kit/contract';
import { WARNINGS_KEY } from '@/forms/values/formValues';
import { findOwnFaults } from './fieldChecks';
import { INVALID, messageOf } from './messages';
import { findSchemaFaults, type SchemaFault, toSchemaValue } from './schemaValidator';

const log = logger('FormValidation');

/** Stands for the values as a whole where a fault belongs to no field. */
const ROOT = 'root';

/** By field, "phones.2.number" inside a list. */
type FieldMessages = Readonly<Record<string, { readonly message: string }>>;

interface FormValidationResult {
  readonly valid: boolean;
  readonly errors: FieldMessages;
  readonly hasWarnings: boolean;
  readonly warnings: FieldMessages;
}

/** All that is wrong with a value, in the schema's eyes and the app's. */
export const findFaults = (schema: JsonSchema, value: unknown): SchemaFault[] =>
  findFaultsOf(toSchemaValue(value, schema), schema);

function findFaultsOf(given: unknown, schema: JsonSchema): SchemaFault[] {
  const own = findOwnFaults(schema, given);
  try {
    return [...findSchemaFaults(schema, given), ...own];
  } catch (cause) {
    // The person can't mend the brand's schema; the server still checks what it gets.
    log.warn('Unusable form schema', undefined, cause);
    return own;
  }
}

/** The first warning that any of the checks gives. */
export function warningOf(validators: SoftValidators, value: unknown, values?: PlainObject): string | undefined {
  const checks: readonly SoftValidator[] = typeof validators === 'function' ? [validators] : validators;
  return checks.map((check) => check(value, values)).find(Boolean) ?? undefined;
}

export function validateForm(
  schema: JsonSchema,
  values: Readonly<PlainObject>,
  softValidators: Readonly<Record<string, SoftValidators>> = {},
): FormValidationResult {
  const { [WARNINGS_KEY]: _, ...judged } = values;
  const errors: Record<string, { message: string }> = {};
  // Elsewhere an empty record is a field left out; a form without any value still lacks what it must have.
  for (const fault of findFaultsOf(toSchemaValue(judged, schema) ?? {}, schema)) {
    // The first fault of a field is told, the next once that is mended.
    errors[fault.path.join('.') || ROOT] ??= { message: messageOf(fault) };
  }
  if (errors[ROOT] && Object.keys(errors).length === 1) errors[ROOT] = { message: INVALID };

  const warnings: Record<string, { message: string }> = {};
  for (const [name, validators] of Object.entries(softValidators)) {
    const message = errors[name] ? undefined : warningOf(validators, getValue(judged, name), judged);
    if (message) warnings[name] = { message };
  }
  return {
    valid: Object.keys(errors).length === 0,
    errors,
    hasWarnings: Object.keys(warnings).length > 0,
    warnings,
  };
}
