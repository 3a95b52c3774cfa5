import { getText, type PlainObject } from '@/core/util/objects';
import type { ActionCommand, ResolvedActionContext } from '../../types';
import { resolveContext } from '../commandContext';
import type { CommandServices } from '../services';
import type { ValidationIssue, ValidationResult, Verdict } from './verbTable';

/** As a developer writes it: what is checked is whether it stands there in the form in which it should. */
export interface CheckedCommand extends Pick<ActionCommand, 'object' | 'action'> {
  readonly data: PlainObject;
}
export type Draft = Partial<CheckedCommand & Pick<ActionCommand, 'context'>>;

/** Looks for the records that the command is about, as a run would, and asks its class about them and the data. */
export async function dryCheck(
  command: Draft,
  services: CommandServices,
  validateCommand: (command: CheckedCommand, contextData: ResolvedActionContext) => Promise<Verdict>,
): Promise<ValidationResult> {
  const { object = '', action = '', data = {}, context } = command;
  const errors: ValidationIssue[] = [];
  if (!object || !action) {
    errors.push({ field: 'command', message: 'Object and action are required', code: 'MISSING_REQUIRED_FIELDS' });
  }
  const card = { id: context?.cardId || getText(data, 'cardId') };
  const outcome = await resolveContext(command, services, { card });
  if (!outcome.success) {
    const failure = { field: 'context', message: outcome.error, code: 'CONTEXT_RESOLUTION_FAILED' };
    return { isValid: false, errors: [...errors, failure], warnings: [], context: {} };
  }
  const { contextData } = outcome;
  const own = await validateCommand({ object, action, data }, contextData);
  const warnings = outcome.warnings.map((message) => ({ field: 'context', message, code: 'CONTEXT_WARNING' }));
  return {
    isValid: errors.length === 0 && own.isValid,
    errors: [...errors, ...own.errors],
    warnings: [...warnings, ...own.warnings],
    context: contextData,
  };
}
