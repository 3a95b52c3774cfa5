/** Works out which fields the rules of a form show and let be edited. */
import { logger } from '@/core/log/logger';
import { getValue, isObject, type PlainObject } from '@/core/util/objects';
import { matchesSchema } from '@/forms/validation/schemaValidator';
import { isSameValue } from '@/forms/values/formValues';
import type { FieldRule, RuleCondition, UIRule, UISchema } from './rule';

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
    switch (condition.type) {
      case 'AND':
        return condition.conditions.every((part) => evaluateCondition(part, values));
      case 'OR':
        return condition.conditions.some((part) => evaluateCondition(part, values));
      case 'LEAF':
        return resolveScope(condition.scope, values) === condition.expectedValue;
      case 'SCHEMA':
        return matchesSchema(condition.schema, resolveScope(condition.scope, values));
      default:
        return true;
    }
  } catch (cause) {
    log.warn('Rule evaluation error', undefined, cause);
    return true;
  }
}

type Effect = FieldRule['effect'];
type Aspect = keyof RulesState;

/** What a rule decides, and whether its condition must hold for a yes. */
const EFFECTS: Readonly<Partial<Record<Effect, readonly [aspect: Aspect, wanted: boolean]>>> = {
  SHOW: ['visibility', true],
  HIDE: ['visibility', false],
  ENABLE: ['enablement', true],
  DISABLE: ['enablement', false],
};

/** The fields that a rule is for, each with the values that it goes by. */
function targetsOf({ scope, array }: UIRule, values: Readonly<PlainObject>): Array<[name: string, PlainObject]> {
  const name = extractFieldName(scope);
  if (!array) return [[name, values]];
  const rows = resolveScope(array, values);
  if (!Array.isArray(rows)) return [];
  return rows.map((row: unknown, index) => [`${array}.${index}.${name}`, { ...values, ...(isObject(row) ? row : {}) }]);
}

/** Of two rules for the same aspect of a field the later one holds. */
export function evaluateFormRules(uiSchema: UISchema, values: Readonly<PlainObject> = {}): RulesState {
  const state: Record<Aspect, Record<string, boolean>> = { visibility: {}, enablement: {} };
  for (const entry of uiSchema) {
    const { rule } = entry;
    const effect = rule && Object.hasOwn(EFFECTS, rule.effect) ? EFFECTS[rule.effect] : undefined;
    if (!rule || !effect) continue;
    const [aspect, wanted] = effect;
    for (const [name, seen] of targetsOf(entry, values)) {
      state[aspect][name] = evaluateCondition(rule.condition, seen) === wanted;
    }
  }
  return state;
}

export const isSameState = (one: RulesState, other: RulesState): boolean => isSameValue(one, other);
