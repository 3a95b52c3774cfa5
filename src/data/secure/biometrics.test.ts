import { biometrics } from '@/platform/biometrics';
import { standIns } from '@/platform/standIns/index';
import { BiometricErrorCode, BiometricService } from './biometrics';

afterEach(() => {
  standIns.reset();
  jest.restoreAllMocks();
});

const { CANCELLED, FAILED, NOT_AVAILABLE } = BiometricErrorCode;

it.each([
  { answer: { success: true }, result: { success: true, fallbackAvailable: false } },
  { answer: { success: false, error: 'User_Cancel' }, result: { error: 'User_Cancel', errorCode: CANCELLED } },
  { answer: { success: false, error: '' }, result: { error: 'Authentication failed', errorCode: FAILED } },
])('reads the answer $answer', async ({ answer, result }) => {
  standIns.answerBiometrics(answer);
  expect(await BiometricService.authenticate()).toMatchObject({ biometryType: 'Biometrics', ...result });
});

it('asks nobody where the phone cannot tell, and survives a broken sensor', async () => {
  const prompt = jest.spyOn(biometrics, 'prompt');
  standIns.setBiometricSensor({ available: false });
  const refused = { success: false, errorCode: NOT_AVAILABLE, fallbackAvailable: true };
  expect(await BiometricService.authenticate()).toEqual({
    ...refused,
    error: 'Biometric authentication not available',
  });
  jest.spyOn(biometrics, 'sensor').mockRejectedValue(new Error('no sensor'));
  expect(await BiometricService.authenticate()).toEqual({ ...refused, error: 'no sensor' });
  expect(prompt).not.toHaveBeenCalled();
});

it('lets a passcode count, and takes empty texts for none', async () => {
  const sensor = jest.spyOn(biometrics, 'sensor');
  const prompt = jest.spyOn(biometrics, 'prompt');
  await BiometricService.authenticate({ promptMessage: '', cancelButtonText: 'Back' });
  expect(sensor).toHaveBeenCalledWith({ allowDeviceCredentials: true });
  expect(prompt).toHaveBeenCalledWith({
    promptMessage: 'Authenticate to continue',
    fallbackPromptMessage: 'Use device passcode',
    cancelButtonText: 'Back',
    allowDeviceCredentials: true,
  });
});
