/** How a screen with a card's form looks while the card flies to it, back from it, or on to the wallet. */
import { useState } from 'react';
import type { View, ViewStyle } from 'react-native';
import { type AnimatedStyle, useAnimatedReaction, useAnimatedRef, useAnimatedStyle } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  ghostContentReady,
  MorphDirection,
  MorphPhase,
  type MorphView,
  morphContext,
  morphProgress,
} from '@/shared/ui/morph/context';

/** The screen shows for the last part of the way to it, and is gone after the first half of the way back. */
const SHOWN_FROM = 0.6;
const GONE_AT = 0.5;

function getArrivalOpacity(phase: MorphPhase, direction: MorphDirection, progress: number): number {
  'worklet';
  const isForward = direction === MorphDirection.FORWARD;
  if (phase === MorphPhase.IDLE) return 1;
  if (phase === MorphPhase.CLEANUP) return isForward ? 1 : 0;
  if (isForward) return Math.min(Math.max((progress - SHOWN_FROM) / (1 - SHOWN_FROM), 0), 1);
  return Math.max(1 - progress / GONE_AT, 0);
}

interface ScreenFlight {
  readonly cardRef: MorphView;
  readonly cardStyle: AnimatedStyle<ViewStyle>;
  readonly screenStyle: AnimatedStyle<ViewStyle>;
  /** A tap would meet what the person can't see yet, or can't see any more. */
  readonly isFlying: boolean;
}

/** `arrivalId` names the tile or row that the card came from, `landingId` a new card once it is stored. */
export function useScreenFlight(arrivalId: string | undefined, landingId?: string): ScreenFlight {
  const cardRef = useAnimatedRef<View>();
  const screenStyle = useAnimatedStyle(() => {
    const { cardId, phase, direction } = morphContext.value;
    return { opacity: cardId === arrivalId ? getArrivalOpacity(phase, direction, morphProgress.value) : 1 };
  }, [arrivalId]);
  const [isFlying, setFlying] = useState(false);
  useAnimatedReaction(
    () => {
      const { cardId, phase } = morphContext.value;
      const isUnderway = phase === MorphPhase.READYING || phase === MorphPhase.ANIMATING;
      return isUnderway && (cardId === arrivalId || cardId === landingId);
    },
    (isNow, before) => {
      if (isNow !== (before ?? false)) scheduleOnRN(setFlying, isNow);
    },
    [arrivalId, landingId],
  );
  const cardStyle = useAnimatedStyle(() => {
    const { cardId, phase } = morphContext.value;
    const isFlying = (cardId === arrivalId || cardId === landingId) && phase !== MorphPhase.IDLE;
    return { opacity: isFlying && ghostContentReady.value ? 0 : 1 };
  }, [arrivalId, landingId]);
  return { cardRef, cardStyle, screenStyle, isFlying };
}
