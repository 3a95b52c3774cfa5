import { onReset } from '../standIns/resets';
import type { BiometricSensor, Biometrics } from './types';

type Answer = Awaited<ReturnType<Biometrics['prompt']>>;

const FINGER: BiometricSensor = { available: true, biometryType: 'Biometrics' };
const YES: Answer = { success: true };

let sensor = FINGER;
let answer = YES;

/** Browsers ask for a passkey, never for the phone's owner as such: this one answers by itself. */
export const biometrics: Biometrics = {
  sensor: async () => sensor,
  prompt: async () => answer,
};

export const biometricsControls = {
  setBiometricSensor(given: BiometricSensor): void {
    sensor = given;
  },
  /** What every prompt answers from now on: { success: false, error: 'user_cancel' }, … */
  answerBiometrics(given: Answer): void {
    answer = given;
  },
};

onReset(() => {
  sensor = FINGER;
  answer = YES;
});
