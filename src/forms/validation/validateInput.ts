/**
 * Judges one value by the rules of its field, for fields outside forms and in forms without a
 * schema. The standard checks come first; the field's own check hears what they found.
 */
import { readTypedNumber, toNumber } from '@/core/util/numbers';
import { isObject } from '@/core/util/objects';
import { readPattern } from '@/core/util/patterns';
import { DEFAULT_VALIDATE_RESULT, type InputRules, type ValidationResult } from '@/forms/inputs/kit/contract';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { checkHasValue } from '@/forms/values/inputFacts';
import { fitsFormat } from './fieldChecks';
import { messageOf, REQUIRED } from './messages';
import { findFaults, warningOf } from './validateForm';

type Fault = { keyword: string; limit: unknown };
type Check = (value: unknown, rules: InputRules) => Fault | false;

const FORMAT_OF_TYPE: Readonly<Partial<Record<InputType, string>>> = { email: 'email', url: 'url' };

/** Characters of a text, entries of a list, and of a list of quantities their sum. */
function lengthOf(value: unknown, type?: InputType): number | undefined {
  if (typeof value === 'string') return value.length;
  if (!Array.isArray(value)) return undefined;
  if (type !== InputType.QUANTITY_LIST) return value.length;
  return value.reduce<number>((sum, entry) => sum + (isObject(entry) ? (toNumber(entry.quantity) ?? 0) : 0), 0);
}

const limits =
  (
    rule: 'minLength' | 'maxLength' | 'min' | 'max',
    measure: (value: unknown, type?: InputType) => number | undefined,
    keyword: string,
    keywordForLists = keyword,
  ): Check =>
  (value, rules) => {
    const limit = rules[rule];
    const size = measure(value, rules.type);
    if (limit === undefined || size === undefined) return false;
    const isBroken = rule.startsWith('min') ? size < limit : size > limit;
    return isBroken && { keyword: Array.isArray(value) ? keywordForLists : keyword, limit };
  };

/** Not by `test`: an expression with the global flag goes on from where it last stopped. */
function fits(value: unknown, pattern: string | RegExp): boolean {
  try {
    return String(value).search(typeof pattern === 'string' ? readPattern(pattern) : pattern) >= 0;
  } catch {
    // A definition's faulty expression must not keep anybody from going on.
    return true;
  }
}

const CHECKS: readonly Check[] = [
  (value, { type }) =>
    type === InputType.NUMBER && readTypedNumber(value) === undefined && { keyword: 'number', limit: type },
  (value, { type }) => {
    const format = type && FORMAT_OF_TYPE[type];
    return format !== undefined && !fitsFormat(format, value) && { keyword: 'format', limit: format };
  },
  limits('minLength', lengthOf, 'minLength', 'minItems'),
  limits('maxLength', lengthOf, 'maxLength', 'maxItems'),
  limits('min', readTypedNumber, 'minimum'),
  limits('max', readTypedNumber, 'maximum'),
  (value, { pattern }) => pattern !== undefined && !fits(value, pattern) && { keyword: 'pattern', limit: pattern },
  (value, { schema }) => (schema && findFaults(schema, value)[0]) ?? false,
];

const error = (message: string): ValidationResult => ({ isValid: false, message, severity: 'error' });

function checkStandard(value: unknown, rules: InputRules): ValidationResult {
  const { type, required, schema, softValidators, inputConfigs } = rules;
  // Off is an answer, too.
  const isGiven = type === InputType.SWITCH || checkHasValue(value, type, inputConfigs);
  if (!isGiven && required) return error(REQUIRED);
  if (!isGiven && schema?.const === undefined) return DEFAULT_VALIDATE_RESULT;
  for (const check of CHECKS) {
    const fault = check(value, rules);
    if (fault) return error(messageOf(fault));
  }
  const warning = softValidators && warningOf(softValidators, value);
  return warning ? { isValid: true, message: warning, severity: 'warning' } : DEFAULT_VALIDATE_RESULT;
}

/** A phone field checks its number together with its country; rules speak of the number. Blanks are no address. */
function judgedValue(value: unknown, type?: InputType): unknown {
  if (type === InputType.EMAIL && typeof value === 'string') return value.trim();
  return (type === InputType.MOBILE || type === InputType.TEL) && isObject(value) ? value.number : value;
}

export function validateInput(value: unknown, rules: InputRules): ValidationResult {
  const standard = checkStandard(judgedValue(value, rules.type), rules);
  const own = rules.validate?.(value, standard);
  if (!own) return standard;
  const { isValid, message = '', severity } = own;
  if (!isValid) return error(message || standard.message);
  // A field's own check may add to the standard ones, not overrule them.
  if (!standard.isValid || severity !== 'warning') return standard;
  return { isValid, message, severity };
}
