import { HttpFailure } from '@/platform/http/types';
import { AppError, Source, throwAppError, toAppError } from './appError';

const failedRequest = (response: object | undefined, code = 'ERR_BAD_RESPONSE') =>
  Object.assign(new Error('Request failed'), { code, response });

const reply = (status: number, error?: object, headers: object = {}) =>
  failedRequest({ status, data: error && { error }, headers });

it.each<[string, unknown, string]>([
  ['no network', new HttpFailure('offline', 'x'), 'network_offline'],
  ['time ran out', new HttpFailure('timeout', 'x'), 'network_timeout'],
  ['host unreachable', new HttpFailure('unreachable', 'x'), 'network_offline'],
  ['the way of failing wins over the status', failedRequest({ status: 500 }, 'ECONNABORTED'), 'network_timeout'],
  ['400', reply(400), 'system_error'],
  ['401', reply(401), 'request_unauthorized'],
  ['402', reply(402), 'payment_processing_error'],
  ['408', reply(408), 'network_timeout'],
  ['418', reply(418), 'system_error'],
  ['502', reply(502), 'request_server_error'],
  ['503', reply(503), 'request_circuit_open'],
  ['backend code', reply(409, { code: 'offer_was_redeemed' }), 'offer_was_redeemed'],
  ['unknown backend code', reply(409, { code: 'brand_new' }), 'request_conflict'],
  ['processor code', reply(500, { code: 'card_declined' }), 'payment_card_declined'],
  ['inner code', reply(409, { code: 'x', details: { err: { code: 'offer_has_end' } } }), 'offer_has_end'],
  ['a passkey that the backend gave up', reply(401, { code: 'invalid_passkey' }), 'invalid_passkey'],
  ['inner code alone', reply(409, { details: { err: { code: 'offer_has_end' } } }), 'request_conflict'],
  ['code without a reply', { code: 'network_offline' }, 'network_offline'],
  ['passkey sheet already open', Object.assign(new Error('x'), { name: 'NotAllowedError' }), 'passkey_in_progress'],
  ['anything else', new Error('x'), 'unknown_generic'],
  ['nothing at all', null, 'unknown_generic'],
])('%s becomes its code', (_case, failure, code) => {
  expect(toAppError(failure).code).toBe(code);
});

it('keeps what a failed request told, for screens and for the next try', () => {
  const failure = reply(429, { code: 'brand_new', message: 'Slow down', details: ['a'] }, { 'retry-after': '120' });
  const error = toAppError(failure, { details: { tenant: 't' } });
  expect(error).toMatchObject({
    message: 'Slow down',
    source: Source.TRANSPORT,
    statusCode: 429,
    details: {
      tenant: 't',
      originalCode: 'ERR_BAD_RESPONSE',
      transportMessage: 'Request failed',
      retryAfterMs: 120_000,
    },
    cause: failure,
    formErrors: ['a'],
  });
  expect(toAppError(reply(409, { code: 'offer_has_end', message: ' ' }))).toMatchObject({ message: 'Request failed' });
});

it.each([
  ['a date ahead', 503, new Date(Date.UTC(2030, 0, 1, 0, 0, 30)).toUTCString(), 30_000],
  ['a date gone by', 429, new Date(Date.UTC(2029, 0, 1)).toUTCString(), 0],
  ['neither number nor date', 429, 'soon', undefined],
  ['a status that does not ask to wait', 500, '120', undefined],
])('reads when to try again: %s', (_case, status, header, expected) => {
  jest.useFakeTimers({ now: Date.UTC(2030, 0, 1) });
  expect(toAppError(reply(status, undefined, { 'Retry-After': header })).details.retryAfterMs).toBe(expected);
  jest.useRealTimers();
});

describe('AppError', () => {
  it('never carries a code outside the catalogue', () => {
    expect(new AppError({ code: 'nonsense' })).toMatchObject({ code: 'unknown_generic', message: 'unknown_generic' });
    expect(new AppError({ code: 'nonsense', cause: new Error('why') })).toMatchObject({ message: 'why' });
    expect('cause' in new AppError({ code: 'bag_locked' })).toBe(false);
  });

  it('is recognised by type and code', () => {
    const error = new AppError({ code: 'bag_locked' });
    expect(AppError.is(error, 'bag_locked')).toBe(true);
    expect(AppError.is(error, 'bag_not_found')).toBe(false);
    expect(AppError.is(Object.assign(new Error(), { code: 'bag_locked' }), 'bag_locked')).toBe(false);
    expect(toAppError(error, { details: { a: 1 } })).toBe(error);
    expect(error.details).toEqual({});
  });
});

it('takes the fallback code and source of the caller for a failure without a code', () => {
  expect(toAppError('no seat', { defaultCode: 'bag_locked', source: 'device' })).toMatchObject({
    code: 'bag_locked',
    message: 'bag_locked',
    source: 'device',
    details: { errorMessage: 'no seat' },
  });
});

it('throws the error of a code, and anything else converted', () => {
  const thrown = (value: unknown) => {
    try {
      return throwAppError(value);
    } catch (error) {
      return error;
    }
  };
  const error = new AppError({ code: 'bag_locked' });
  expect(thrown(error)).toBe(error);
  expect(thrown('bag_locked')).toMatchObject({ code: 'bag_locked', message: 'bag_locked', source: 'unknown' });
  expect(thrown('nonsense')).toMatchObject({ code: 'unknown_generic', details: { errorMessage: 'nonsense' } });
});
