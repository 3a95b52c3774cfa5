/** The sign-in by the first screen's own button, for whom this phone knows already. */
import { useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { hasAvailablePasskeys } from '@/account/passkeys/mappings';
import { isPlatformSupported } from '@/account/passkeys/support';
import { toAppError } from '@/core/errors/appError';
import { PASSKEY } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { feel } from '@/core/events/feel';
import { logger } from '@/core/log/logger';
import { getReceptionServices } from '@/core/services';
import { useOnboardingHost } from '../host';
import { enableAutoLogin } from '../state/autoLogin';
import { provePasskey } from './signIn';

const SOURCE = 'StartScreen';
const log = logger(SOURCE);

/** There is something to offer only where a passkey was made. */
const isPasskeyHere = async (): Promise<boolean> => (await isPlatformSupported()) && hasAvailablePasskeys();

export function usePasskeySignIn(onError: (message: string | null) => void) {
  const host = useOnboardingHost();
  const [isOffered, setOffered] = useState(false);
  const [isBusy, setBusy] = useState(false);
  const isInFlight = useRef(false);
  useEffect(() => void isPasskeyHere().then(setOffered), []);

  const signIn = async (): Promise<void> => {
    if (isInFlight.current) return;
    isInFlight.current = true;
    const { eventEmitter, receptionService } = getReceptionServices();
    Keyboard.dismiss();
    setBusy(true);
    onError(null);
    enableAutoLogin();
    feel('selection', 'passkey_login_initiated');
    try {
      await receptionService.signIn(await provePasskey(eventEmitter));
      feel('notificationSuccess', 'passkey_login_success');
      await host.endEarlierParty();
      // The app leaves onboarding on this; until then the button stays busy.
      await receptionService.completeReceptionForReturningUser();
    } catch (cause) {
      const { code } = toAppError(cause);
      if (code !== PASSKEY.PASSKEY_USER_CANCELLED) {
        log.warn('No sign-in with a passkey', {}, cause);
        onError(errMessage(code));
      }
      // The server may have given up the last one.
      setOffered(await isPasskeyHere());
      setBusy(false);
      isInFlight.current = false;
    }
  };

  return { isOffered, isBusy, signIn };
}
