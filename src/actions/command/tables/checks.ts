/**
 * What a command may lack, in words for developers. Each check adds what it finds to the list that it is handed,
 * and takes a message that says it better.
 */

import { ACTION } from '@/core/errors/codes';
import type { PlainObject } from '@/core/util/objects';
import { isGiven } from '@/core/util/objects';
import type { ResolvedActionContext } from '../../types';
import type { CheckedCommand } from './dryCheck';
import type { ContextName, RuleSet, ValidationIssue, VerbTable, Verdict } from './verbTable';

type ContextCheck = (context: ResolvedActionContext, errors: ValidationIssue[], message?: string) => void;
type DataCheck = (data: PlainObject, field: string, errors: ValidationIssue[], message?: string) => void;

const { ACTION_CONTEXT_REQUIRED, ACTION_MISSING_PARAM, ACTION_VALIDATION_ERROR } = ACTION;

export const verdictOf = (errors: readonly ValidationIssue[]): Verdict => ({
  isValid: errors.length === 0,
  errors,
  warnings: [],
});

const contextCheck =
  (field: string, usual: string, find: (context: ResolvedActionContext) => unknown): ContextCheck =>
  (context, errors, message = usual) => {
    if (!find(context)) errors.push({ field, message, code: ACTION_CONTEXT_REQUIRED });
  };

export const requireCard = contextCheck('card', 'Card context is required', ({ card }) => card);
export const requirePerson = contextCheck('person', 'Person context is required', ({ person }) => person);
export const requirePlace = contextCheck('place', 'Place context is required', ({ place }) => place);
/** The card's program, which need not have been looked up. */
export const requireCardMaster = contextCheck(
  'cardMaster',
  'CardMaster context is required',
  ({ card }) => card?.masterId,
);

const CONTEXT_CHECKS: Readonly<Record<ContextName, ContextCheck>> = {
  card: requireCard,
  cardMasterId: contextCheck('cardMasterId', 'Card must have a cardMaster reference', ({ card }) => card?.masterId),
  place: requirePlace,
  person: requirePerson,
  cardMaster: contextCheck('cardMaster', 'CardMaster context is required', ({ cardMaster }) => cardMaster),
  spot: contextCheck('spot', 'Spot context is required', ({ spot }) => spot),
};

const dataCheck =
  (code: string, demand: string, holds: (value: unknown) => boolean): DataCheck =>
  (data, field, errors, message = `${field} ${demand}`) => {
    if (!holds(data[field])) errors.push({ field, message, code });
  };

export const requireField = dataCheck(ACTION_MISSING_PARAM, 'is required', isGiven);
export const requireString = dataCheck(
  ACTION_VALIDATION_ERROR,
  'must be a non-empty string',
  (value) => typeof value === 'string' && value.trim() !== '',
);
export const requireNumber = dataCheck(
  ACTION_VALIDATION_ERROR,
  'must be a valid number',
  (value) => typeof value === 'number' && !Number.isNaN(value),
);

const requireList = dataCheck(ACTION_VALIDATION_ERROR, 'must be an array', Array.isArray);
const requireContent = dataCheck(
  ACTION_VALIDATION_ERROR,
  'cannot be empty',
  (value) => !Array.isArray(value) || value.length > 0,
);

export function requireArray(
  ...[data, field, errors, message, mayBeEmpty]: [...Parameters<DataCheck>, boolean?]
): void {
  requireList(data, field, errors, message);
  if (!mayBeEmpty) requireContent(data, field, errors, message);
}

export function requireOneOf(
  data: PlainObject,
  fields: readonly string[],
  errors: ValidationIssue[],
  message = `One of ${fields.join(', ')} is required`,
): void {
  if (fields.some((field) => isGiven(data[field]))) return;
  errors.push({ field: 'general', message, code: ACTION_MISSING_PARAM });
}

const withFields =
  (requireContext: ContextCheck) =>
  (
    context: ResolvedActionContext,
    data: PlainObject,
    fields: readonly string[],
    errors: ValidationIssue[],
    message?: string,
  ): void => {
    requireContext(context, errors, message);
    for (const field of fields) requireField(data, field, errors);
  };

export const requireCardAndFields = withFields(requireCard);
export const requireCardMasterAndFields = withFields(requireCardMaster);

/** All that the rules of a verb find, so that one look tells everything. */
export function applyRules(
  { context = [], data = [], arrays = [], strings = [], numbers = [], oneOf = [], enums = [] }: RuleSet,
  { object, action, data: given }: CheckedCommand,
  contextData: ResolvedActionContext,
): ValidationIssue[] {
  const errors: ValidationIssue[] = [];
  for (const name of context) CONTEXT_CHECKS[name](contextData, errors);
  for (const field of data) requireField(given, field, errors);
  for (const field of arrays) requireArray(given, field, errors);
  for (const field of strings) requireString(given, field, errors);
  for (const field of numbers) requireNumber(given, field, errors);
  for (const group of oneOf) requireOneOf(given, group, errors);

  const about = `for ${object}.${action}`;
  const unknown = enums.filter(({ field, values }) => isGiven(given[field]) && !values.includes(given[field]));
  return [
    ...errors.map((issue) => ({ ...issue, message: `${issue.message} ${about}` })),
    ...unknown.map(({ field, values, message = `${field} must be one of: ${values.join(', ')} ${about}` }) => ({
      field,
      message,
      code: ACTION_VALIDATION_ERROR,
    })),
  ];
}

/** What a class's table has against a command: the rules of the verb, then its own checks. */
export function checkCommand(
  { verbs, unsupported }: VerbTable,
  command: CheckedCommand,
  contextData: ResolvedActionContext,
): ValidationIssue[] {
  const { action, data } = command;
  const verb = verbs.find((known) => known.action === action);
  if (!verb) {
    return unsupported ? [{ ...unsupported, field: 'action', message: `${unsupported.message}: ${action}` }] : [];
  }
  const { validation = {}, checks = [] } = verb;
  const found = new Map<string, ValidationIssue>();
  for (const { field, message, code, holds } of checks) {
    if (!found.has(field) && !holds(data, contextData)) found.set(field, { field, message, code });
  }
  return [...applyRules(validation, command, contextData), ...found.values()];
}
