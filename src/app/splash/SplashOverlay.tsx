/**
 * The amber cover over everything that is not ready to be seen.
 *
 * Whoever needs it keeps `visible` true and lets go by turning it off, which fades the cover out
 * and reports, or by taking it away, which does neither. A cover that has gone stays gone: the
 * next need mounts a new one.
 */
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated, { cancelAnimation, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { getUpgradingLabel } from '@/app/upgrade/versions';
import { clock } from '@/platform/clock';
import { useWindowSize } from '@/platform/windowSize';
import { AppLogo } from '@/shared/ui/logo/AppLogo';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { DURATION_STANDARD, EASING_ENTRANCE } from '@/shared/ui/theme/motion';
import { ForcedTheme } from '@/shared/ui/theme/ThemeProvider';
import { SPACING } from '@/shared/ui/theme/tokens';

const SPLASH_COLOR = '#ffb300';
export const SPLASH_ORDER = 9999;
const LOGO_SIZE = 120;
/** Where the spinner's text ends, as a share of the screen's height from below. */
const SPINNER_HEIGHT = 0.22;

export interface SplashOverlayProps {
  readonly visible?: boolean;
  readonly onHideComplete?: () => void;
  readonly showLogo?: boolean;
  /** Milliseconds; 0 hides at once. */
  readonly fadeDuration?: number;
  readonly showSpinner?: boolean;
}

/** One cover often takes over from another. They look like one, so the logo goes on opening from where it was. */
const covers = { count: 0, since: 0 };

function useSeenOpening(isCovering: boolean): number {
  const [elapsed] = useState(() => {
    if (covers.count === 0) covers.since = clock.monotonic();
    return clock.monotonic() - covers.since;
  });
  useLayoutEffect(() => {
    if (!isCovering) return;
    covers.count += 1;
    return () => {
      covers.count -= 1;
    };
  }, [isCovering]);
  return elapsed;
}

export function SplashOverlay({
  visible = true,
  onHideComplete,
  showLogo = true,
  fadeDuration = DURATION_STANDARD,
  showSpinner = false,
}: SplashOverlayProps) {
  const [isDrawn, setDrawn] = useState(true);
  const seenOpening = useSeenOpening(visible);
  const opacity = useSharedValue(1);
  const isMounted = useRef(true);
  const isHiding = useRef(false);
  const report = useRef(onHideComplete);
  useLayoutEffect(() => {
    report.current = onHideComplete;
  });

  const finish = useCallback(() => {
    if (!isMounted.current) return;
    setDrawn(false);
    report.current?.();
  }, []);

  useEffect(() => {
    if (visible || isHiding.current) return;
    isHiding.current = true;
    if (fadeDuration === 0) {
      opacity.value = 0;
      finish();
      return;
    }
    opacity.value = withTiming(0, { duration: fadeDuration, easing: EASING_ENTRANCE }, (finished) => {
      if (finished) scheduleOnRN(finish);
    });
  }, [visible, fadeDuration, finish, opacity]);

  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
      cancelAnimation(opacity);
    };
  }, [opacity]);

  const fade = useAnimatedStyle(() => ({ opacity: opacity.value }));
  if (!isDrawn) return null;
  return (
    <Animated.View testID="splash-overlay" pointerEvents={visible ? 'auto' : 'none'} style={[styles.cover, fade]}>
      {showLogo ? (
        <View pointerEvents="none">
          <AppLogo animated elapsed={seenOpening} variant="white" size={LOGO_SIZE} testID="splash-overlay-logo" />
        </View>
      ) : null}
      {showSpinner ? <Spinner /> : null}
    </Animated.View>
  );
}

function Spinner() {
  const { height } = useWindowSize();
  return (
    <View pointerEvents="none" style={[styles.spinner, { bottom: height * SPINNER_HEIGHT }]}>
      <ActivityIndicator size="large" color="#FFFFFF" />
      <ForcedTheme mode="dark">
        <OrvikText size="body2" style={styles.label}>
          {getUpgradingLabel()}
        </OrvikText>
      </ForcedTheme>
    </View>
  );
}

const styles = StyleSheet.create({
  cover: {
    ...FIXED_POSITION,
    zIndex: SPLASH_ORDER,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: SPLASH_COLOR,
  },
  spinner: { position: 'absolute', left: 0, right: 0, alignItems: 'center', gap: SPACING.md },
  label: { color: '#FFFFFF', opacity: 0.85 },
});
