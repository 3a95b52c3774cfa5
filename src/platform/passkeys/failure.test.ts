import { toPasskeyFailure } from './failure';

it.each([
  { phone: 'Android', code: 'Passkey Get', message: 'UserCancelled', error: 'UserCancelled' },
  { phone: 'Android', code: 'Passkey Get', message: 'NoCredentials', error: 'NoCredentials' },
  { phone: 'Android', code: 'Passkey Create', message: '[15] Flow has timed out.', error: 'TimedOut' },
  { phone: 'Android', code: 'Passkey Create', message: 'NotConfigured', error: 'NotSupported' },
  { phone: 'iOS', code: 'ERR_USER_CANCELLED', message: 'The operation could not be completed', error: 'UserCancelled' },
  { phone: 'iOS', code: 'ERR_PASSKEY_REQUEST_FAILED', message: 'The request failed', error: 'RequestFailed' },
  { phone: 'a later version', code: 'ERR_ELSE', message: 'Something', error: 'Unknown error' },
])('reads "$code: $message" of $phone as $error', ({ code, message, error }) => {
  expect(toPasskeyFailure(Object.assign(new Error(message), { code }), false)).toMatchObject({ error, message });
});

it('takes an empty answer for a closed sheet only where a passkey was to be made', () => {
  const cause = { error: 'RequestFailed', message: 'No Credentials were returned' };
  expect(toPasskeyFailure(cause, true).error).toBe('UserCancelled');
  expect(toPasskeyFailure(cause, false).error).not.toBe('UserCancelled');
});
