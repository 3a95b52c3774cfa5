import { biometrics } from '@/platform/biometrics';
import { standIns } from '@/platform/standIns/index';
import { confirmPerson } from './confirmPerson';

afterEach(() => standIns.reset());

it('takes the word of the phone', async () => {
  const prompt = jest.spyOn(biometrics, 'prompt');
  standIns.answerBiometrics({ success: false, error: 'user_cancel' });
  expect(await confirmPerson({ promptMessage: 'Pay S$5' })).toBe(false);
  expect(prompt).toHaveBeenCalledWith(expect.objectContaining({ promptMessage: 'Pay S$5' }));
  standIns.answerBiometrics({ success: true });
  expect(await confirmPerson()).toBe(true);
});

it('lets pay who has no lock on their phone, unless nothing else stands between them and the payment', async () => {
  standIns.setBiometricSensor({ available: false });
  expect([await confirmPerson(), await confirmPerson({ mustAsk: true })]).toEqual([true, false]);
});
