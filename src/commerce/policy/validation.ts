/** Asks rules of a bag: what breaks them, what they ask for, and what they change. */
import { messageOr } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import { matcherOf, matchesCondition } from '@/core/util/conditions';
import { getField, getText, getValue, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import { RuleActionType } from '../vocabulary';
import type { BagPolicy } from './bagPolicy';
import { type Attempt, convertBagPolicyToRules, type PolicyRule } from './rules';

const log = logger('PolicyEngine');

export interface PolicyContext {
  readonly merchantId?: string;
  readonly cardMasterId?: string;
  readonly userId?: string;
  readonly location?: unknown;
  /** Now without it. */
  readonly timestamp?: Date;
  readonly attempts?: readonly Attempt[];
}

interface Violation {
  readonly ruleId: string;
  readonly ruleName: string;
  readonly message: string;
  readonly severity: 'error';
}

export interface ValidationResult {
  readonly valid: boolean;
  readonly violations: readonly Violation[];
  readonly allowedActions: readonly string[];
  readonly requiredActions: readonly string[];
  /** By dotted paths into the bag. */
  readonly modifications: PlainObject;
}

const NOTHING: ValidationResult = {
  valid: true,
  violations: [],
  allowedActions: [],
  requiredActions: [],
  modifications: {},
};

const sumOf = (items: readonly PlainObject[], property: string): number =>
  items.reduce((sum, item) => sum + (Number(getValue(item, property)) || 0), 0);
const amountOf = (bag: unknown, name: string): number => getField(bag, name, 'number') ?? 0;

/** What conditions may ask about. */
function factsOf(bagData: unknown, { timestamp = new Date(), attempts = [], ...context }: PolicyContext): PlainObject {
  const items = getField(bagData, 'items', 'list') && objectsIn(getValue(bagData, 'items'));
  const itemCount = items?.length ?? 0;
  const { merchantId, cardMasterId, userId } = context;
  return {
    bagData,
    items,
    merchantId,
    cardMasterId,
    userId,
    timestamp,
    itemCount,
    totalQuantity: sumOf(items ?? [], 'quantity'),
    hasItems: itemCount > 0,
    isEmpty: itemCount === 0,
    totalValue: amountOf(bagData, 'totalPrice') + amountOf(bagData, 'totalDiscounts'),
    currentTime: timestamp.toISOString(),
    channel: getText(bagData, 'channel'),
    ...Object.fromEntries(attempts.map((attempt) => [attempt, true])),
  };
}

/** So many items of a kind, or so much of something in them. */
function isAggregateMet(condition: PlainObject, items: unknown): boolean {
  const name = condition.$sum ? '$sum' : '$count';
  const { query, property, compare } = getField(condition, name, 'object') ?? {};
  if (!Array.isArray(items)) return false;
  const found = objectsIn(items).filter(matcherOf(query));
  const value = name === '$sum' ? sumOf(found, String(property)) : found.length;
  return matchesCondition({ value: compare }, { value });
}

/** One that can't be read is not met. */
export function evaluateCondition(
  condition: PlainObject | null | undefined,
  bagData: unknown,
  context: PolicyContext = {},
): boolean {
  if (!condition) return true;
  try {
    const facts = factsOf(bagData, context);
    const isAggregate = Boolean(condition.$sum || condition.$count);
    return isAggregate ? isAggregateMet(condition, facts.items) : matchesCondition(condition, facts);
  } catch (cause) {
    log.warn('A condition can’t be read', { condition }, cause);
    return false;
  }
}

const violationOf = ({ id, name }: PolicyRule, message: string): ValidationResult => ({
  ...NOTHING,
  valid: false,
  violations: [{ ruleId: id, ruleName: name, message, severity: 'error' }],
});

export function validateRule(rule: PolicyRule, bagData: unknown, context?: PolicyContext): ValidationResult {
  try {
    if (!evaluateCondition(rule.condition, bagData, context)) return NOTHING;
    const { type, parameters } = rule.action;
    const action = getText(parameters, 'action') || 'default';
    if (type === RuleActionType.ALLOW) return { ...NOTHING, allowedActions: [action] };
    if (type === RuleActionType.REQUIRE) return { ...NOTHING, requiredActions: [action] };
    if (type === RuleActionType.MODIFY) return { ...NOTHING, modifications: parameters };
    return violationOf(rule, getText(parameters, 'message') || rule.description || `Rule ${rule.name} violation`);
  } catch (cause) {
    return violationOf(rule, `Rule evaluation error: ${messageOr(cause, 'Unknown error')}`);
  }
}

/** Where both change the same, the later one does. */
export const mergeValidationResults = (results: readonly ValidationResult[]): ValidationResult => ({
  valid: results.every(({ valid }) => valid),
  violations: results.flatMap(({ violations }) => violations),
  allowedActions: results.flatMap(({ allowedActions }) => allowedActions),
  requiredActions: results.flatMap(({ requiredActions }) => requiredActions),
  modifications: Object.assign({}, ...results.map(({ modifications }) => modifications)),
});

export const validateRules = (
  rules: readonly PolicyRule[],
  bagData: unknown,
  context?: PolicyContext,
): ValidationResult =>
  mergeValidationResults(rules.filter(({ enabled }) => enabled).map((rule) => validateRule(rule, bagData, context)));

/** Whether no rule keeps anybody from it, whatever is in the bag. */
export const isAllowed = (policy: BagPolicy, attempt: Attempt): boolean =>
  convertBagPolicyToRules(policy)
    .filter(({ condition }) => condition && attempt in condition)
    .every((rule) => validateRule(rule, {}, { attempts: [attempt] }).valid);

function withValue(source: unknown, [name = '', ...rest]: readonly string[], value: unknown): unknown {
  const next = rest.length > 0 ? withValue(getValue(source, name), rest, value) : value;
  if (Array.isArray(source)) return source.map((entry, at) => (String(at) === name ? next : entry));
  return { ...(isObject(source) ? source : {}), [name]: next };
}

/** The bag itself stays as it is. */
export const applyPolicyModifications = <BagData extends object>(
  bagData: BagData,
  { modifications }: Pick<ValidationResult, 'modifications'>,
): BagData =>
  Object.entries(modifications).reduce(
    (changed, [path, value]) => withValue(changed, path.split('.'), value) as BagData,
    bagData,
  );
