/** Signing out, from the press to the first screen of a phone that belongs to nobody. */
import type { NavigationProp, ParamListBase } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { hasMatchingPasskey } from '@/account/passkeys/mappings';
import { PasskeyPromptTracker } from '@/account/passkeys/promptTracker';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { performLogout, sendUnsent } from '@/data/auth/authState';
import { store } from '@/data/store/store';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { offerPasskey } from '../passkeySetup/PasskeySheet';

const EMITTER = 'AccountScreen';
const log = logger(EMITTER);
const LONGEST_CLOSING_MS = 500;

type Navigation = NavigationProp<ParamListBase>;

/** The page is gone before the mode below it goes. */
function close(navigation: Navigation): Promise<void> {
  if (!navigation.canGoBack()) return Promise.resolve();
  return new Promise((resolve) => {
    const listen = navigation.addListener as (event: 'transitionEnd', hear: (event: unknown) => void) => () => void;
    const end = () => {
      clearTimeout(timer);
      stop();
      resolve();
    };
    const stop = listen('transitionEnd', (event) => {
      if ((event as { data?: { closing?: boolean } }).data?.closing) end();
    });
    const timer = setTimeout(end, LONGEST_CLOSING_MS);
    navigation.goBack();
  });
}

/** What was changed here goes to the server first: without it that would be lost, so signing out needs the network. */
async function signOut(navigation: Navigation, leavesUnsent: boolean): Promise<void> {
  globalEventEmitter.emit(Events.UI_LOGOUT_STARTED, {}, EMITTER);
  try {
    await close(navigation);
    await store.dispatch(performLogout({ leavesUnsent })).unwrap();
    feel('notificationSuccess', 'account_logout_success');
  } catch (cause) {
    log.error('Signing out failed', cause);
    void showErrorDialog({ message: translate('err.unknown_generic'), buttons: 'ok' });
  } finally {
    globalEventEmitter.emit(Events.UI_LOGOUT_ENDED, {}, EMITTER);
  }
}

const shouldOffer = async (accountId: string): Promise<boolean> =>
  PasskeyPromptTracker.shouldShowPrompt(accountId) && !(await hasMatchingPasskey(accountId));

async function confirm(): Promise<boolean> {
  const answer = await showSystemDialog({
    title: translate('account.logoutConfirm'),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('account.logout'), style: 'destructive' },
    ],
  });
  return answer === 1;
}

async function countUnsent(): Promise<number> {
  try {
    return await sendUnsent();
  } catch (cause) {
    log.warn('Nobody knows what is unsent', {}, cause);
    return 0;
  }
}

async function acceptLoss(count: number): Promise<boolean> {
  const answer = await showSystemDialog({
    title: translate('account.unsentTitle'),
    message: translate('account.unsentMessage', { count }),
    buttons: [
      { title: translate('account.staySignedIn'), style: 'cancel' },
      { title: translate('account.logoutAnyway'), style: 'destructive' },
    ],
  });
  return answer === 1;
}

/** `accountId` where it could have a passkey. */
export function useSignOut(navigation: Navigation, accountId: string | null) {
  const [isBusy, setBusy] = useState(false);
  const isInFlight = useRef(false);
  /** Once a visit: whoever has closed the invitation wants to leave. */
  const hasOffered = useRef(false);

  const ask = async (): Promise<boolean> => {
    if (accountId && !hasOffered.current && (await shouldOffer(accountId))) {
      hasOffered.current = true;
      PasskeyPromptTracker.recordPrompt(accountId);
      if (await offerPasskey(accountId, 'logout')) return true;
    }
    return confirm();
  };
  const start = async (): Promise<void> => {
    // Without a network the sign-out would fail, so the question is left out.
    if (isInFlight.current || !requireNetwork()) return;
    isInFlight.current = true;
    feel('selection', 'account_logout');
    try {
      if (!(await ask()) || !requireNetwork()) return;
      setBusy(true);
      const unsent = await countUnsent();
      // That can take a while: whoever has left the page meanwhile goes on with something else.
      if (!navigation.isFocused()) return;
      if (unsent === 0 || (await acceptLoss(unsent))) await signOut(navigation, unsent > 0);
    } finally {
      isInFlight.current = false;
      setBusy(false);
    }
  };
  return { isBusy, start };
}
