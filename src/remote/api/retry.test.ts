import { AppError } from '@/core/errors/appError';
import { isWorthRetrying, RetryPresets, retryDelay } from './retry';

const failure = (code: string, statusCode?: number, details = {}) => new AppError({ code, statusCode, details });

it.each([
  ['network_offline', undefined, true, true],
  ['network_timeout', undefined, true, true],
  ['network_timeout', 408, false, false],
  ['request_unauthorized', 401, false, false],
  ['request_rate_limited', 429, true, false],
  ['request_server_error', 500, false, true],
  ['request_circuit_open', 503, true, true],
  ['system_error', 400, false, false],
])('%s with status %p is tried again: %p, eagerly: %p', (code, status, usual, eager) => {
  const error = failure(code, status);
  expect(isWorthRetrying(RetryPresets.DEFAULT, error, 0)).toBe(usual);
  expect(isWorthRetrying(RetryPresets.AGGRESSIVE, error, 0)).toBe(eager);
});

it('waits longer each time, or as long as the server asks, within limits', () => {
  const wait = (attempt: number, details = {}) =>
    retryDelay(RetryPresets.DEFAULT, attempt, failure('request_rate_limited', 429, details));
  for (const [attempt, base] of [1000, 2000, 4000, 8000, 16_000, 30_000, 30_000].entries()) {
    expect(Math.abs(wait(attempt) - base)).toBeLessThanOrEqual(base / 8);
  }
  expect(wait(0, { retryAfterMs: 7000 })).toBe(7000);
  expect(wait(0, { retryAfterMs: 120_000 })).toBe(60_000);
});
