import { createActionError, isNetworkError, isNoisy, isNonRetryableOfferError, isRetryableError } from './actionErrors';
import { AppError } from './appError';
import * as catalogue from './codes';

const { App, Service, isUIErrorCode, isValidErrorCode } = catalogue;

const entries = (table: object): [string, string][] =>
  Object.entries(table).flatMap(([member, value]) => (typeof value === 'string' ? [[member, value]] : entries(value)));

it('gives every condition a code of its own, so that a text and a rule are found by the code alone', () => {
  const { App: _app, Service: _service, ...rest } = catalogue;
  const groups = Object.values(rest).filter((group) => typeof group === 'object');
  const codes = [...groups, App, Service].flatMap(entries).map(([, code]) => code);
  const repeated = codes.filter((code, index) => codes.indexOf(code) !== index);
  expect(repeated).toEqual(['system_error']);
  expect(codes.filter((code) => !/^[a-z]+(_[a-z]+)*$/.test(code) || !isValidErrorCode(code))).toEqual([]);
});

it('tells the app’s own codes from those shared with the backend', () => {
  expect(isUIErrorCode('system_error')).toBe(true);
  expect(isUIErrorCode('account_mobile_in_use')).toBe(false);
  expect(isValidErrorCode('app_upgrade_required')).toBe(true);
  expect(isValidErrorCode('NETWORK_OFFLINE')).toBe(false);
});

it('judges failures by their code', () => {
  expect(isNetworkError('passkey_timeout')).toBe(true);
  expect(isRetryableError('passkey_timeout')).toBe(false);
  expect(isNetworkError({ code: 'network_offline' })).toBe(true);
  expect([isNetworkError({}), isNetworkError(null)]).toEqual([false, false]);
  expect(isNoisy(Service.PAYMENT.PAYMENT_CANCELED)).toBe(true);
  expect(isNoisy(Service.PAYMENT.PAYMENT_CARD_DECLINED)).toBe(false);
  expect(isNonRetryableOfferError(Object.assign(new Error(), { code: 'bag_locked' }))).toBe(true);
  expect(isNonRetryableOfferError({ code: 'bag_locked' })).toBe(false);
});

it.each([
  ['UNSUPPORTED_ACTION', 'No', { message: 'No', category: 'unknown', severity: 'medium', retryable: false }],
  ['processing', undefined, { message: 'Error: processing', category: 'system', severity: 'low', retryable: true }],
  ['action_failed', undefined, { message: 'Action execution failed' }],
  ['action_failed', '', { message: '' }],
])('describes the action error %s', (code, message, expected) => {
  expect(createActionError(code, message)).toMatchObject(expected);
});

describe('a failure that was wrapped on its way up', () => {
  const below = new AppError({ code: 'offer_has_end', statusCode: 503 });
  const wrap = (cause: unknown, more: object = {}) =>
    createActionError('EXECUTION_ERROR', 'No', {}, { cause, ...more });

  it('may still pass by itself', () => {
    for (const cause of [below, new AppError({ code: 'request_circuit_open' }), new Error('Twice', { cause: below })]) {
      expect(wrap(cause)).toMatchObject({ code: 'EXECUTION_ERROR', category: 'network', retryable: true });
      expect([isNetworkError(wrap(cause)), isRetryableError(wrap(cause))]).toEqual([true, true]);
    }
  });

  it('is final when the server has refused, or when somebody above has said so', () => {
    const refusal = new AppError({ code: 'offer_has_end', statusCode: 409 });
    expect([wrap(refusal), wrap(below, { retryable: false })].map(isRetryableError)).toEqual([false, false]);
  });
});
