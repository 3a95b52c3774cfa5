/** Works out which fields the rules of a form show and let be edited. */
import { logger } from '@/core/log/logger';
import { getValue, isObject, type PlainObject } from '@/core/util/objects';
import { isSameValue } from '@/core/util/sameValue';
import { matchesSchema } from '@/forms/validation/schemaValidator';
import {
  type FieldRule,
  isAndCondition,
  isLeafCondition,
  isOrCondition,
  isSchemaCondition,
  type RuleCondition,
  type UIRule,
  type UISchema,
} from './rule';

const log = logger('RuleEvaluator');

const ROOT = '#/properties/';

/** By field; one that no rule names is shown and can be edited. */
export interface RulesState {
  readonly visibility: Readonly<Record<string, boolean>>;
  readonly enablement: Readonly<Record<string, boolean>>;
}

/** The dotted name of the field that a scope stands for. */
export const extractFieldName = (scope: string): string =>
  scope.startsWith(ROOT) ? scope.slice(ROOT.length).replaceAll('/properties/', '.').replaceAll('/', '.') : scope;

export const resolveScope = (scope: string, values: Readonly<PlainObject>): unknown =>
  getValue(values, extractFieldName(scope));

/** A condition that cannot be judged counts as met: a faulty definition should not lock anybody out. */
export function evaluateCondition(condition: RuleCondition, values: Readonly<PlainObject>): boolean {
  try {
    if (isAndCondition(condition)) return condition.conditions.every((part) => evaluateCondition(part, values));
    if (isOrCondition(condition)) return condition.conditions.some((part) => evaluateCondition(part, values));
    if (isLeafCondition(condition)) return resolveScope(condition.scope, values) === condition.expectedValue;
    return !isSchemaCondition(condition) || matchesSchema(condition.schema, resolveScope(condition.scope, values));
  } catch (cause) {
    log.warn('Rule evaluation error', undefined, cause);
    return true;
  }
}

interface RuleVerdict {
  readonly fulfilled: boolean;
  readonly errors?: readonly string[];
}

export function isRuleFulfilled({ condition }: FieldRule, values: Readonly<PlainObject>): RuleVerdict {
  const fulfilled = evaluateCondition(condition, values);
  return isObject(condition) ? { fulfilled } : { fulfilled, errors: ['Unknown evaluation error'] };
}

/** Whether the condition must hold for a yes, by the effects that decide the same. */
type Effects = Readonly<Partial<Record<string, boolean>>>;
const VISIBILITY: Effects = { SHOW: true, HIDE: false };
const ENABLEMENT: Effects = { ENABLE: true, DISABLE: false };

const hasEffectOf =
  (effects: Effects) =>
  ({ rule }: UIRule): boolean =>
    rule !== undefined && Object.hasOwn(effects, rule.effect);
export const hasVisibilityRule = hasEffectOf(VISIBILITY);
export const hasEnablementRule = hasEffectOf(ENABLEMENT);

/** Yes also for a rule that decides something else. */
const judgeBy =
  (effects: Effects) =>
  (rule: FieldRule, values: Readonly<PlainObject>): boolean =>
    !Object.hasOwn(effects, rule.effect) || isRuleFulfilled(rule, values).fulfilled === effects[rule.effect];
export const evalVisibility = judgeBy(VISIBILITY);
export const evalEnablement = judgeBy(ENABLEMENT);

/** The fields that a rule is for, each with the values that it goes by. */
function targetsOf({ scope, array }: UIRule, values: Readonly<PlainObject>): Array<[name: string, PlainObject]> {
  const name = extractFieldName(scope);
  if (!array) return [[name, values]];
  const rows = resolveScope(array, values);
  if (!Array.isArray(rows)) return [];
  return rows.map((row: unknown, index) => [`${array}.${index}.${name}`, { ...values, ...(isObject(row) ? row : {}) }]);
}

/** Of two rules that decide the same of a field the later one holds. */
export function evaluateFormRules(uiSchema: UISchema, values: Readonly<PlainObject> = {}): RulesState {
  const visibility: Record<string, boolean> = {};
  const enablement: Record<string, boolean> = {};
  for (const entry of uiSchema) {
    const { rule } = entry;
    if (!rule) continue;
    for (const [name, seen] of targetsOf(entry, values)) {
      if (hasVisibilityRule(entry)) visibility[name] = evalVisibility(rule, seen);
      if (hasEnablementRule(entry)) enablement[name] = evalEnablement(rule, seen);
    }
  }
  return { visibility, enablement };
}

export const isSameState = (one: RulesState, other: RulesState): boolean => isSameValue(one, other);
