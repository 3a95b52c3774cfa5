/**
 * What onboarding needs of the app around it: the signed-in mode's services, which begin their
 * work while a newcomer still introduces themselves, and the later screens, which the first one
 * doesn't wait for.
 */
import { type ComponentType, createContext, useContext } from 'react';

export interface OnboardingHost {
  /** Starts them for who is signed in by now; asked again, it answers with the same start. Never fails. */
  readonly startParty: () => Promise<void>;
  /** Ends those of an earlier sign-in whose change to the signed-in mode failed. */
  readonly endEarlierParty: () => Promise<void>;
  /** Loads the later screens, and what they show first, while the person does something else. */
  readonly loadScreens: () => void;
  readonly ValueProposition: ComponentType;
  readonly ProfileSetup: ComponentType;
}

export const OnboardingHostContext = createContext<OnboardingHost | null>(null);

export function useOnboardingHost(): OnboardingHost {
  const host = useContext(OnboardingHostContext);
  if (!host) throw new Error('No host around onboarding');
  return host;
}
