/** Where onboarding goes on after the app was closed. */
import { logger } from '@/core/log/logger';
import { verifyAuthState } from '@/data/auth/authState';
import type { ReceptionService } from '../service/receptionService';
import { type ReceptionState, ReceptionStep } from '../state/steps';
import type { ReceptionRoute } from './routes';

const log = logger('ReceptionNavigator');

interface Restorable {
  readonly route: ReceptionRoute;
  /** Without them the screen couldn't go on. */
  readonly needs: ReadonlyArray<keyof ReceptionState>;
}

const VERIFIED = ['phoneNumber', 'isPhoneVerified', 'userId'] as const;

const RESTORABLE: Readonly<Partial<Record<ReceptionStep, Restorable>>> = {
  [ReceptionStep.PHONE_VERIFICATION]: { route: 'PhoneVerification', needs: ['phoneNumber', 'verifyToken'] },
  [ReceptionStep.CARD_REVEAL]: { route: 'ProfileSetup', needs: [...VERIFIED, 'cardId', 'cardmasterId'] },
  [ReceptionStep.VALUE_PROPOSITION]: { route: 'ValueProposition', needs: VERIFIED },
  [ReceptionStep.PROFILE_SETUP]: { route: 'ProfileSetup', needs: VERIFIED },
};

/** A step that can't go on is given up, and the person begins anew with the number. */
export async function restoreRoute(reception: ReceptionService): Promise<ReceptionRoute> {
  const state = reception.getState();
  const step = RESTORABLE[state.currentStep];
  if (!step) return 'Start';
  const errors = step.needs.filter((fact) => !state[fact]).map((fact) => `Missing ${fact}`);
  if (state.currentStep !== ReceptionStep.PHONE_VERIFICATION) {
    // The sign-in itself lies in the credential store, and may be another person's by now.
    const { personId } = await verifyAuthState();
    if (personId !== state.userId) errors.push('Missing authToken');
  }
  if (errors.length === 0) return step.route;
  log.warn('Invalid state, clearing', { errors });
  reception.reset();
  return 'Start';
}
