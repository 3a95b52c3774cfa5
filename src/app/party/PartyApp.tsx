/** The signed-in mode: a splash while its services are built, then the navigator. */
import { useEffect, useState } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import type { AuthRecord } from '@/data/auth/authState';
import { launchSplash } from '@/platform/splash';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import { useAppBadgeSync } from '../background/badge';
import { PartyNavigator } from '../navigation/PartyNavigator';
import { isDeepLinkTransitionActive, setDeepLinkTransitionPending } from '../services/pending';
import { SplashOverlay } from '../splash/SplashOverlay';
import { StartSplash } from '../splash/StartSplash';
import type { LaunchClassification } from '../upgrade/versions';
import { useStart } from '../useStart';
import { PartyProviders } from './PartyProviders';
import { goOn, type PartyStart, startParty } from './start';

const SOURCE = 'PartyApp';
/** By then the first screen has come to rest. */
const GO_ON_AFTER_MS = 300;
const LONGEST_HOLD_MS = 3000;
const FIRST_ROUTE = { routes: [{ name: 'MainApp', key: 'mainapp-default' }], index: 0 };

const log = logger(SOURCE);

export interface PartyAppProps {
  readonly isFirstLaunch: boolean;
  readonly launchClassification: LaunchClassification;
  readonly authState: AuthRecord;
  /** Entered from a sign-in, under a splash that has no logo any more. */
  readonly postLogin?: boolean;
}

export function PartyApp({ isFirstLaunch, launchClassification, authState, postLogin = false }: PartyAppProps) {
  const { outcome, hasFailed, retry } = useStart((lifetime) =>
    startParty(lifetime, launchClassification.isReinstallReturningUser),
  );
  useGoOn(outcome, isFirstLaunch);
  const isNameless = outcome !== null && !authState.personId;
  useForcedSignOut(isNameless);
  const isReady = outcome !== null && !isNameless;

  return (
    <>
      {isReady ? (
        <PartyProviders realm={outcome.database} authState={authState}>
          <PartyNavigator initialState={FIRST_ROUTE} onNavigationReady={launchSplash.hide} />
          <AppBadgeSyncEffect />
        </PartyProviders>
      ) : null}
      <StartSplash
        visible={!isReady}
        hasFailed={hasFailed}
        onRetry={retry}
        showLogo={!postLogin}
        fadeDuration={postLogin ? DURATION_STANDARD : 0}
      />
      {isReady ? <Holds /> : null}
    </>
  );
}

function useGoOn(start: PartyStart | null, isFirstLaunch: boolean): void {
  useEffect(() => {
    if (!start) return;
    const timer = setTimeout(() => void goOn(start, isFirstLaunch), GO_ON_AFTER_MS);
    return () => clearTimeout(timer);
  }, [start, isFirstLaunch]);
}

/** A sign-in that doesn't say whose it is opens nobody's wallet. */
function useForcedSignOut(isNeeded: boolean): void {
  useEffect(() => {
    if (!isNeeded) return;
    log.error('PartyApp: personId missing, forcing logout');
    globalEventEmitter.emit(Events.AUTH_USER_LOGOUT, { reason: 'missing_person_id' }, SOURCE);
  }, [isNeeded]);
}

function AppBadgeSyncEffect() {
  useAppBadgeSync();
  return null;
}

/** Covers the screens that a deep link passes through, and the app while the person is signed out. */
function Holds() {
  const [isLinkOpening, setLinkOpening] = useState(isDeepLinkTransitionActive);
  const [isSigningOut, setSigningOut] = useState(false);
  useEventSubscription(Events.DEEP_LINK_TARGET_READY, () => setLinkOpening(false));
  useEventSubscription(Events.UI_LOGOUT_STARTED, () => setSigningOut(true));
  useEventSubscription(Events.UI_LOGOUT_ENDED, () => setSigningOut(false));

  useEffect(() => {
    if (!isLinkOpening) return;
    const timer = setTimeout(() => {
      if (isDeepLinkTransitionActive()) setDeepLinkTransitionPending(false);
      setLinkOpening(false);
    }, LONGEST_HOLD_MS);
    return () => clearTimeout(timer);
  }, [isLinkOpening]);

  return isLinkOpening || isSigningOut ? <SplashOverlay /> : null;
}
