import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { handleError, processError, safeAsync, safeSync } from './errorHandling';

beforeEach(() => globalI18nManager.init());

it.each([
  { error: new Error('Image not loaded: 404'), is: 'image_loading low', retries: false },
  { error: new Error('network request failed'), is: 'network high', retries: true },
  { error: new Error('Fetch ended in a crash'), is: 'network critical', retries: false },
  { error: new Error('Unauthorized'), is: 'authentication medium', retries: false },
  { error: Object.assign(new Error('No'), { name: 'ValidationError' }), is: 'validation medium', retries: false },
  { error: new Error('Out of paper'), is: 'system medium', retries: false },
  { error: 'network down', is: 'unknown medium', retries: false },
  { error: { message: 7 }, is: 'unknown medium', retries: false },
  { error: { nativeEvent: { error: new Error('timeout') } }, is: 'network medium', retries: true },
  { error: undefined, is: 'unknown medium', retries: false },
])('reads from "$error" that it is $is', ({ error, is, retries }) => {
  const { category, severity } = processError(error);
  const { shouldRetry, userMessage } = handleError(error, 'a test', { logToConsole: false, userFriendly: true });
  expect([`${category} ${severity}`, shouldRetry, typeof userMessage]).toEqual([is, retries, 'string']);
});

it('gives an outcome in place of an exception, and announces what has failed', async () => {
  const heard = jest.fn();
  const stop = globalEventEmitter.on(Events.SYSTEM_ERROR, heard);
  const fail = () => {
    throw new Error('No database');
  };
  expect([safeSync(() => 1), await safeAsync(async () => 2)]).toEqual([
    { success: true, data: 1 },
    { success: true, data: 2 },
  ]);
  expect([safeSync(fail), await safeAsync(async () => fail())]).toMatchObject([
    { success: false, error: { category: 'database' } },
    { success: false, error: { category: 'database' } },
  ]);
  expect(heard).toHaveBeenCalledTimes(2);
  expect(heard.mock.calls[0][0]).toMatchObject({ feature: 'database', result: 'medium', reason: 'No database' });
  stop();
});
