/** The signed-in mode: a splash while it is loaded and its services are built, then its screens. */
import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import type { AuthRecord } from '@/data/auth/authState';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import type { Lifetime } from '../services/lifetime';
import {
  isDeepLinkTransitionActive,
  setDeepLinkTransitionPending,
  usePaymentMethodSetup,
  usePaymentRecoveryListener,
} from '../services/pending';
import { SPLASH_ORDER, SplashOverlay } from '../splash/SplashOverlay';
import { StartSplash } from '../splash/StartSplash';
import type { LaunchClassification } from '../upgrade/versions';
import { useStart } from '../useStart';

const SOURCE = 'PartyApp';
/** By then the first screen has come to rest. */
const GO_ON_AFTER_MS = 300;
const LONGEST_HOLD_MS = 3000;
/** The logo has opened by then, and a splash that stands still looks like a dead app. */
const STILL_AFTER_MS = 2500;

const log = logger(SOURCE);

export interface PartyAppProps {
  readonly isFirstLaunch: boolean;
  readonly launchClassification: LaunchClassification;
  readonly authState: AuthRecord;
  /** Entered from a sign-in, under a splash that has no logo any more. */
  readonly postLogin?: boolean;
}

async function load(lifetime: Lifetime, isReinstall: boolean) {
  const [{ startParty, goOn }, { PartyScreens }] = await Promise.all([import('./start'), import('./PartyScreens')]);
  const start = await startParty(lifetime, isReinstall);
  return { Screens: PartyScreens, database: start.database, goOn: goOn.bind(null, start) };
}

type LoadedParty = Awaited<ReturnType<typeof load>>;

export function PartyApp({ isFirstLaunch, launchClassification, authState, postLogin = false }: PartyAppProps) {
  const { outcome, hasFailed, retry } = useStart((lifetime) =>
    load(lifetime, launchClassification.isReinstallReturningUser),
  );
  const isNameless = outcome !== null && !authState.personId;
  const party = isNameless ? null : outcome;
  useForcedSignOut(isNameless);
  useGoOn(party, isFirstLaunch);
  usePaymentMethodSetup();
  usePaymentRecoveryListener();

  return (
    <>
      {party ? <party.Screens database={party.database} authState={authState} /> : null}
      <StartSplash
        visible={!party}
        hasFailed={hasFailed}
        onRetry={retry}
        showLogo={!postLogin}
        fadeDuration={postLogin ? DURATION_STANDARD : 0}
      />
      {party ? <Holds /> : null}
    </>
  );
}

function useGoOn(party: LoadedParty | null, isFirstLaunch: boolean): void {
  useEffect(() => {
    if (!party) return;
    const timer = setTimeout(() => void party.goOn(isFirstLaunch), GO_ON_AFTER_MS);
    return () => clearTimeout(timer);
  }, [party, isFirstLaunch]);
}

/** A sign-in that doesn't say whose it is opens nobody's wallet. */
function useForcedSignOut(isNeeded: boolean): void {
  useEffect(() => {
    if (!isNeeded) return;
    log.error('PartyApp: personId missing, forcing logout');
    globalEventEmitter.emit(Events.AUTH_USER_LOGOUT, { reason: 'missing_person_id' }, SOURCE);
  }, [isNeeded]);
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
      if (isDeepLinkTransitionActive()) {
        log.debug('⚠️ PartyApp: Deep link target timeout, hiding splash');
        setDeepLinkTransitionPending(false);
      }
      setLinkOpening(false);
    }, LONGEST_HOLD_MS);
    return () => clearTimeout(timer);
  }, [isLinkOpening]);

  return (
    <>
      {isLinkOpening || isSigningOut ? <SplashOverlay /> : null}
      {isSigningOut ? <StillBusy /> : null}
    </>
  );
}

/** On a bad network the last changes take their time, and must not be lost to somebody who gives up waiting. */
function StillBusy() {
  return (
    <Animated.View entering={FadeIn.delay(STILL_AFTER_MS)} pointerEvents="none" style={styles.busy}>
      <ActivityIndicator size="large" color="#FFFFFF" />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  busy: { position: 'absolute', left: 0, right: 0, bottom: '22%', zIndex: SPLASH_ORDER },
});
