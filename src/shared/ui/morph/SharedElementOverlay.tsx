/**
 * Draws what flies, above all screens of a mode, and lets the orchestrator follow the flight. Each
 * frame is worked out on the UI thread; the application's thread only draws the ghost, once.
 */
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedReaction, useAnimatedStyle } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { uiThread } from '@/platform/uiThread';
import { ErrorBoundary } from '@/shared/ui/errors/ErrorBoundary';
import { PERSPECTIVE } from '@/shared/ui/motion/flipGeometry';
import { followReducedMotion } from '@/shared/ui/motion/reducedMotion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import {
  ghostContentReady,
  type MorphContext,
  MorphDirection,
  MorphPhase,
  morphContext,
  morphProgress,
} from './context';
import { GhostContent, type GhostFaces } from './GhostContent';
import { getGhostAngle, getGhostBox, getGhostPlace } from './ghostGeometry';
import { endFlights, followFlight, tellRest } from './orchestrator';
import { drawPressedIn } from './pressed';
import { transitionToCleanup, transitionToIdle, unlockAtHome } from './steps';

/** A press that has become none by then was the beginning of something else, such as scrolling. */
const PRESSED_FOR_MS = 1000;

/**
 * The screen that a card leaves fades into the ground of the next one, which then takes its place unseen. Of the way;
 * the screens change a moment later.
 */
const VEILED_BY = 0.25;

/** What is drawn: something in flight, or something that is pressed and has no flight yet. */
type Ghost = Pick<MorphContext, 'cardId' | 'element' | 'targetRect'> &
  Partial<Pick<MorphContext, 'transitionId' | 'readyStrategy' | 'sourceRect'>>;

/** Handed in by a feature whose elements fly. */
const NO_FACES: GhostFaces = {};

export function SharedElementOverlay({ faces = NO_FACES }: { readonly faces?: GhostFaces }) {
  const { colors } = useTheme();
  const [ghost, setGhost] = useState<Ghost | null>(null);
  const follow = useCallback((context: MorphContext) => {
    if (context.phase === MorphPhase.READYING) {
      setGhost((shown) => {
        // What was drawn when it was pressed is not drawn again.
        const isPressed = shown?.cardId === context.cardId && !shown.transitionId;
        return isPressed ? { ...context, element: shown.element } : context;
      });
    }
    if (context.phase === MorphPhase.IDLE) setGhost(null);
    followFlight(context);
  }, []);
  useEffect(() => {
    let forget: ReturnType<typeof setTimeout> | undefined;
    const unfollow = drawPressedIn((pressed) => {
      clearTimeout(forget);
      setGhost((shown) => (shown?.transitionId || shown?.cardId === pressed.cardId ? shown : pressed));
      forget = setTimeout(() => setGhost((shown) => (shown?.transitionId ? shown : null)), PRESSED_FOR_MS);
    });
    return () => {
      unfollow();
      clearTimeout(forget);
    };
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
    tellRest();
    return () => {
      unfollow();
      endFlights();
    };
  }, []);

  const place = useAnimatedStyle(() => {
    const at = ghostContentReady.value ? getGhostPlace(morphContext.value, morphProgress.value) : null;
    if (!at) return { opacity: 0 };
    const transform = [{ translateX: at.left }, { translateY: at.top }, { scale: at.scale }] as const;
    const angle = getGhostAngle(morphContext.value, morphProgress.value);
    if (angle === 0) return { opacity: at.opacity, transform: [...transform] };
    return { opacity: at.opacity, transform: [...transform, { perspective: PERSPECTIVE }, { rotateY: `${angle}deg` }] };
  });

  const veil = useAnimatedStyle(() => {
    const { phase, direction } = morphContext.value;
    const isOpening = phase === MorphPhase.ANIMATING && direction === MorphDirection.FORWARD;
    return { opacity: isOpening ? Math.min(Math.max(morphProgress.value, 0) / VEILED_BY, 1) : 0 };
  });

  const box = ghost && getGhostBox(ghost);
  if (!ghost?.element || !box) return null;
  const { cardId, element, transitionId, readyStrategy } = ghost;
  const { width, height, borderRadius } = box;
  // A card has corners of its own, or a shape without any.
  const corners = element.elementType === 'message' && { borderRadius, overflow: 'hidden' as const };
  return (
    <View style={[StyleSheet.absoluteFill, styles.layer]} aria-hidden testID="morph-layer">
      {element.elementType === 'card' ? (
        <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: colors.background.primary }, veil]} />
      ) : null}
      <Animated.View style={[styles.ghost, { width, height }, corners, place]} testID="morph-ghost">
        <ErrorBoundary
          key={cardId}
          fallback={null}
          onError={() => (transitionId ? uiThread.run(transitionToIdle, transitionId) : setGhost(null))}
        >
          <GhostContent
            element={element}
            faces={faces}
            size={{ width, height }}
            transitionId={transitionId}
            readyStrategy={readyStrategy}
          />
        </ErrorBoundary>
      </Animated.View>
    </View>
  );
}

/**
 * The spring swings past the target and back. The ghost has landed when it is there again, not when the spring rests.
 * On its edge nobody sees it swing: it lands at once, and goes on turning.
 */
function useLandingOnReturn(): void {
  useAnimatedReaction(
    () => {
      const { transitionId, isTurning, direction } = morphContext.value;
      return {
        progress: morphProgress.value,
        transitionId,
        isOnEdge: isTurning && direction === MorphDirection.FORWARD,
      };
    },
    ({ progress, transitionId, isOnEdge }, before) => {
      if (before?.transitionId !== transitionId) return;
      if (progress >= 1) unlockAtHome();
      const isThere = isOnEdge ? progress >= 1 : before.progress > 1 && progress <= 1;
      if (isThere) transitionToCleanup(transitionId);
    },
  );
}

const styles = StyleSheet.create({
  layer: { zIndex: 99999, pointerEvents: 'none' },
  ghost: { position: 'absolute', left: 0, top: 0, alignItems: 'center', justifyContent: 'center' },
});
