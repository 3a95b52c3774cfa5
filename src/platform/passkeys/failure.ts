export const PasskeyFault = {
  CANCELLED: 'UserCancelled',
  TIMED_OUT: 'TimedOut',
  NO_CREDENTIALS: 'NoCredentials',
  NOT_SUPPORTED: 'NotSupported',
  INTERRUPTED: 'Interrupted',
  BAD_CONFIGURATION: 'BadConfiguration',
  INVALID_CHALLENGE: 'InvalidChallenge',
  INVALID_USER_ID: 'InvalidUserId',
  REQUEST_FAILED: 'RequestFailed',
  UNKNOWN: 'Unknown error',
} as const;
export type PasskeyFault = (typeof PasskeyFault)[keyof typeof PasskeyFault];

export class PasskeyFailure extends Error {
  constructor(
    readonly error: PasskeyFault,
    message: string,
    cause?: unknown,
  ) {
    super(message, { cause });
    this.name = 'PasskeyFailure';
  }
}

/**
 * How iOS and Android word it, the most telling first: a sheet that was closed can also count as a
 * request that failed.
 */
const SIGNS: ReadonlyArray<readonly [sign: RegExp, fault: PasskeyFault]> = [
  [/user_?cancelled|error 1001|cancelled by user/i, PasskeyFault.CANCELLED],
  [/timed_?out|\[15\]|flow has timed out/i, PasskeyFault.TIMED_OUT],
  [/no_?credentials\b/i, PasskeyFault.NO_CREDENTIALS],
  [/not_?supported|not_?configured|biometrics must be/i, PasskeyFault.NOT_SUPPORTED],
  [/interrupted|pending_?passkey_?request/i, PasskeyFault.INTERRUPTED],
  [/bad_?configuration/i, PasskeyFault.BAD_CONFIGURATION],
  [/invalid_?challenge/i, PasskeyFault.INVALID_CHALLENGE],
  [/invalid_?user_?id/i, PasskeyFault.INVALID_USER_ID],
  [/request_?failed/i, PasskeyFault.REQUEST_FAILED],
];
/** What a phone says when its sheet for a new passkey is swiped away. */
const NOTHING_MADE = /no credentials were returned/i;

const textOf = (cause: unknown, member: string): string => {
  const value: unknown = typeof cause === 'object' && cause !== null ? Reflect.get(cause, member) : undefined;
  return typeof value === 'string' ? value : '';
};

export function toPasskeyFailure(cause: unknown, isCreation: boolean): PasskeyFailure {
  const message = textOf(cause, 'message');
  const said = `${textOf(cause, 'code')} ${textOf(cause, 'error')} ${message}`;
  const fault =
    isCreation && NOTHING_MADE.test(said) ? PasskeyFault.CANCELLED : SIGNS.find(([sign]) => sign.test(said))?.[1];
  return new PasskeyFailure(fault ?? PasskeyFault.UNKNOWN, message, cause);
}
