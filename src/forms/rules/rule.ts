/** Rules of a form definition: what is shown and what can be edited, by the values of the form. */
import type { JsonSchema } from '@/forms/definition/jsonSchema';

/** A scope names a field: "#/properties/address/properties/city", "address.city" or "email". */
export type RuleCondition =
  | { readonly type: 'LEAF'; readonly scope: string; readonly expectedValue?: unknown }
  | { readonly type: 'AND' | 'OR'; readonly conditions: readonly RuleCondition[] }
  | { readonly type: 'SCHEMA'; readonly scope: string; readonly schema: JsonSchema };

const isOfType =
  <Type extends RuleCondition['type']>(type: Type) =>
  (condition: RuleCondition): condition is RuleCondition & { readonly type: Type } =>
    condition.type === type;
export const isLeafCondition = isOfType('LEAF');
export const isAndCondition = isOfType('AND');
export const isOrCondition = isOfType('OR');
export const isSchemaCondition = isOfType('SCHEMA');

export interface FieldRule {
  readonly effect: 'SHOW' | 'HIDE' | 'ENABLE' | 'DISABLE';
  readonly condition: RuleCondition;
}

/** A rule and the field that it acts on. */
export interface UIRule {
  readonly scope: string;
  /** The list whose rows hold the field: each follows its own row, then the rest of the form. */
  readonly array?: string;
  readonly rule?: FieldRule;
}
export type UISchema = readonly UIRule[];
