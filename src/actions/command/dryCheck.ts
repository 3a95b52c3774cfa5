import { getText } from '@/core/util/objects';
import type { ActionCommand, ResolvedActionContext } from '../types';
import { resolveContext } from './commandContext';
import type { CommandServices } from './services';
import type { ValidationIssue, ValidationResult, Verdict } from './verbs';

export type CheckedCommand = Pick<ActionCommand, 'object' | 'action' | 'data'>;

/** Looks for the records that the command is about, as a run would, and asks its class about them and the data. */
export async function dryCheck(
  command: Partial<ActionCommand>,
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
