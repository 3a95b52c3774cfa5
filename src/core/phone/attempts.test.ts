import { errMessage } from '@/core/errors/userMessage';
import { globalI18nManager } from '@/core/i18n/manager';
import { phoneRateLimiter, sendWithinLimit } from './attempts';

afterEach(() => phoneRateLimiter.clearAll());

it('says for how long somebody has to wait who has asked for too many codes', async () => {
  await globalI18nManager.init();
  const now = jest.spyOn(Date, 'now');
  const at = (minute: number) => {
    now.mockReturnValue(minute * 60_000);
    return sendWithinLimit('+6591234567', async () => 'sent').catch(errMessage);
  };
  const answers = [await at(0), await at(1), await at(2), await at(3), await at(59.5), await at(60)];
  now.mockRestore();
  const refusals = ['Please try again in 57 minutes.', 'Please wait a moment, then try again.'];
  expect(answers).toEqual(['sent', 'sent', 'sent', ...refusals, 'sent']);
});
