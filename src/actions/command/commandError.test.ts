import { AppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { toActionError } from '../service/failures';
import * as errors from './commandError';

const { CommandError } = errors;
const offline = new AppError({ code: NETWORK.NETWORK_OFFLINE, message: 'No signal' });
const issues = [{ message: 'a is required' }, { message: 'b is empty' }];

it.each([
  [errors.createValidationError(issues), 'Validation failed: a is required, b is empty', 'low', 'validation', false],
  [errors.createContextError(issues), 'Context resolution failed: a is required, b is empty', 'high', 'system', false],
  [errors.createBusinessRuleError([]), 'Business rule violation: ', 'medium', 'business', false],
  [errors.createPermissionError('camera'), 'Permission denied: camera', 'high', 'permission', false],
  [errors.createNetworkError(offline), 'No signal', 'medium', 'network', true],
  [errors.createSystemError(offline), 'No signal', 'critical', 'system', false],
])('%s reaches callers as one of its code', (error, message, severity, category, retryable) => {
  expect(error).toMatchObject({ message, severity });
  expect(error.getUserMessage()).not.toBe(message);
  expect(toActionError(error)).toMatchObject({ code: error.code, message, category, retryable, originalError: error });
});

it('takes over what has failed below it, unless it says otherwise', () => {
  const handedOn = new CommandError('action_failed', 'Remote action failed', { originalError: offline });
  expect(handedOn.getClassification()).toEqual({ severity: 'medium', category: 'network', recoveryStrategy: 'retry' });
  expect(toActionError(handedOn)).toMatchObject({ code: 'action_failed', category: 'network', retryable: true });
  const final = new CommandError('execution_failed', undefined, { originalError: offline, retryable: false });
  expect([final.message, final.isRetryable(), toActionError(final).retryable]).toEqual(['No signal', false, false]);
});

it('knows the codes of the catalogue alone', () => {
  const error = new CommandError('COMMAND_NOT_FOUND', 'No handler found for widget.open');
  expect(toActionError(error)).toMatchObject({ code: 'unknown_generic', category: 'system', severity: 'high' });
  expect(error.getClassification()).toEqual({ severity: 'medium', category: 'system', recoveryStrategy: 'abort' });
});
