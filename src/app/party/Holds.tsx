/** Covers the screens that a deep link passes through, and the app while the person is signed out. */
import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { Events } from '@/core/events/catalogue';
import { useEventSubscription } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { isDeepLinkTransitionActive, setDeepLinkTransitionPending } from '@/links/deepLinkTransition';
import { SPLASH_ORDER, SplashOverlay } from '../splash/SplashOverlay';

const LONGEST_HOLD_MS = 3000;
/** The logo has opened by then, and a splash that stands still looks like a dead app. */
const STILL_AFTER_MS = 2500;

const log = logger('PartyApp');

export function Holds() {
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
