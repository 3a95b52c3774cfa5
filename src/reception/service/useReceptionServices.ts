/** What a screen of onboarding can ask for, whichever services live by then. */
import type { CodeOptions, VerificationChannel, VerificationPurpose } from '@/account/oneTimeCode';
import { getReceptionServices } from '@/core/services';
import type { ReceptionPatch } from '../state/stateMachine';
import type { ReceptionStep } from '../state/steps';
import { preloadCardImages } from './preloadCardImages';

const reception = () => getReceptionServices().receptionService;

const OPERATIONS = {
  sendCode: (
    phoneNumber: string,
    channel?: VerificationChannel,
    purpose?: VerificationPurpose,
    options?: CodeOptions,
  ) => reception().sendVerificationCode({ phoneNumber }, channel, purpose, options),
  verifyCode: (_phoneNumber: string, code: string) => reception().verifyCode(code),
  transitionToStep: (step: ReceptionStep, data?: ReceptionPatch) => reception().transitionToStep(step, data),
  updateState: (patch: ReceptionPatch) => reception().updateState(patch),
  getCurrentState: async () => reception().getState(),
  completeFlow: () => reception().completeReceptionFlow(),
  completeFlowForReturningUser: () => reception().completeReceptionForReturningUser(),
  resetFlow: () => reception().reset(),
  preloadCardImages,
};

export const useReceptionServices = () => OPERATIONS;
