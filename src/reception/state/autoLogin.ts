/** Whether a passkey may sign somebody in before they have asked for it. */
import { restoreState } from './stateMachine';
import { ReceptionStep } from './steps';

let isDisabled = false;

/** Whoever signs out wants to be out: until the next start of the app, or until they say otherwise. */
export const disableAutoLogin = (): void => {
  isDisabled = true;
};
export const enableAutoLogin = (): void => {
  isDisabled = false;
};

/** Also while an onboarding is under way: nothing interrupts it. */
export function isAutoLoginDisabled(): boolean {
  const step = restoreState()?.currentStep;
  return isDisabled || (step !== undefined && step !== ReceptionStep.START && step !== ReceptionStep.COMPLETE);
}
