import { phoneRateLimiter } from './attempts';
import { generateTestCode, generateVerificationCode, VerificationCodeGenerator } from './codes';
import { PhoneNumberValidator, parsePhone } from './phoneValidation';

const { isValid, format, normalize, isSupportedCountry, getCountryCode, getCallingCode } = PhoneNumberValidator;

it.each([
  ['+65 9123 4567', [true, '+65 9123 4567', '6591234567', true, 'SG', '65']],
  ['+82 10-2000-0000', [true, '+82 10 2000 0000', '821020000000', false, 'KR', '82']],
  ['6591234567', [false, '6591234567', '6591234567', false, null, null]],
  ['00 12', [false, '00 12', '0012', false, null, null]],
])('judges %s', (text, expected) => {
  expect(
    [isValid, format, normalize, isSupportedCountry, getCountryCode, getCallingCode].map((of) => of(text)),
  ).toEqual(expected);
});

it('takes a number apart', () => {
  expect(parsePhone('+6591234567')).toEqual({
    ...{ fullNumber: '6591234567', countryCode: '65', nationalNumber: '91234567' },
    ...{ regionCode: 'SG', isValid: true, type: 'mobile' },
  });
  expect(parsePhone('91234567')).toBeNull();
});

it('makes codes that count as such, the same ones for the outcomes of a played server', () => {
  const outcomes = ['success', 'failure', 'expired'].map(generateTestCode);
  expect(new Set(outcomes).size).toBe(3);
  expect(outcomes).toEqual(['success', 'failure', 'expired'].map(generateTestCode));
  const codes = [...outcomes, ...Array.from({ length: 50 }, generateVerificationCode)];
  expect(codes.every((code) => VerificationCodeGenerator.isValidFormat(code) && !code.startsWith('0'))).toBe(true);
});

it('counts the codes of an hour by number, however it is written', () => {
  jest.useFakeTimers({ now: 0 });
  const minutes = (count: number) => jest.advanceTimersByTime(count * 60_000);
  expect(phoneRateLimiter.getRetryAfter('+6591234567')).toBe(0);
  phoneRateLimiter.recordAttempt('+65 9123 4567');
  minutes(30);
  expect(phoneRateLimiter.getRetryAfter('+6591234567')).toBe(1800);
  phoneRateLimiter.recordAttempt('+6591234567');
  expect(phoneRateLimiter.isRateLimited('+6591234567')).toBe(false);
  phoneRateLimiter.recordAttempt('+6591234567');
  expect(phoneRateLimiter.isRateLimited('+6591234567')).toBe(true);
  minutes(30);
  expect(phoneRateLimiter.isRateLimited('+6591234567')).toBe(false);
  expect(phoneRateLimiter.getAttemptCount('+6591234567')).toBe(2);

  // Of 101 numbers the one that was asked for first goes.
  for (let number = 0; number < 100; number += 1) {
    minutes(0.1);
    phoneRateLimiter.recordAttempt(`+65912300${String(number).padStart(2, '0')}`);
  }
  expect(phoneRateLimiter.getAttemptCount('+6591234567')).toBe(0);
  expect(phoneRateLimiter.getAttemptCount('+6591230000')).toBe(1);
  phoneRateLimiter.clearAll();
  expect(phoneRateLimiter.getAttemptCount('+6591230099')).toBe(0);
  jest.useRealTimers();
});
