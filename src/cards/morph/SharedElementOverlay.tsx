/**
 * Draws what flies, above all screens of a mode, and lets the orchestrator follow the flight. Each
 * frame is worked out on the UI thread; the application's thread only draws the ghost, once.
 */
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedReaction, useAnimatedStyle } from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { ErrorBoundary } from '@/shared/ui/errors/ErrorBoundary';
import { followReducedMotion } from '@/shared/ui/motion/reducedMotion';
import { ghostContentReady, type MorphContext, MorphPhase, morphContext, morphProgress } from './context';
import { GhostContent } from './GhostContent';
import { getGhostBox, getGhostPlace } from './ghostGeometry';
import { endFlights, followFlight } from './orchestrator';
import { transitionToCleanup, transitionToIdle } from './steps';

export function SharedElementOverlay() {
  const [flight, setFlight] = useState<MorphContext | null>(null);
  const follow = useCallback((context: MorphContext) => {
    if (context.phase === MorphPhase.READYING) setFlight(context);
    if (context.phase === MorphPhase.IDLE) setFlight(null);
    followFlight(context);
  }, []);
  useAnimatedReaction(
    () => morphContext.value,
    (context, before) => {
      if (before || context.phase !== MorphPhase.IDLE) scheduleOnRN(follow, context);
    },
  );
  useLandingOnReturn();
  useEffect(() => {
    const unfollow = followReducedMotion();
    return () => {
      unfollow();
      endFlights();
    };
  }, []);

  const place = useAnimatedStyle(() => {
    const at = ghostContentReady.value ? getGhostPlace(morphContext.value, morphProgress.value) : null;
    if (!at) return { opacity: 0 };
    return { opacity: 1, transform: [{ translateX: at.left }, { translateY: at.top }, { scale: at.scale }] };
  });

  const box = flight && getGhostBox(flight);
  if (!flight?.element || !box) return null;
  const { element, transitionId, readyStrategy } = flight;
  const { width, height, borderRadius } = box;
  // A card has corners of its own, or a shape without any.
  const corners = element.elementType === 'message' && { borderRadius, overflow: 'hidden' as const };
  return (
    <View style={[StyleSheet.absoluteFill, styles.layer]} aria-hidden testID="morph-layer">
      <Animated.View style={[styles.ghost, { width, height }, corners, place]} testID="morph-ghost">
        <ErrorBoundary key={transitionId} fallback={null} onError={() => scheduleOnUI(transitionToIdle, transitionId)}>
          <GhostContent
            element={element}
            size={{ width, height }}
            transitionId={transitionId}
            readyStrategy={readyStrategy}
          />
        </ErrorBoundary>
      </Animated.View>
    </View>
  );
}

/** The spring swings past the target and back. The ghost has landed when it is there again, not when the spring rests. */
function useLandingOnReturn(): void {
  useAnimatedReaction(
    () => ({ progress: morphProgress.value, transitionId: morphContext.value.transitionId }),
    ({ progress, transitionId }, before) => {
      if (before?.transitionId !== transitionId) return;
      if (before.progress > 1 && progress <= 1) transitionToCleanup(transitionId);
    },
  );
}

const styles = StyleSheet.create({
  layer: { zIndex: 99999, pointerEvents: 'none' },
  ghost: { position: 'absolute', left: 0, top: 0, alignItems: 'center', justifyContent: 'center' },
});
