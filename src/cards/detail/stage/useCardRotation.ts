/**
 * Turns the opened card with the phone, as large as the screen allows, while the screen itself stays
 * upright. The card keeps its place in the layout: only its transform changes, on the UI thread.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { ViewStyle } from 'react-native';
import {
  type AnimatedStyle,
  cancelAnimation,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { BIG_CARD_MARGIN_KEY } from '@/cards/cardGeometry';
import { watchHold } from '@/platform/hold';
import { Hold } from '@/platform/hold/types';
import { useWindowSize } from '@/platform/windowSize';
import { MorphPhase, morphContext } from '@/shared/ui/morph/context';
import { useIsAppActive } from '@/shared/ui/motion/useIsAppActive';
import { SPRING_CHROME_SHOW, SPRING_ROTATE } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getLandscapePose, holdOf, isTelling, type Turn, turnOf } from './rotationGeometry';

interface CardRotationOptions {
  readonly cardLayoutY: number;
  readonly isLocked: boolean;
  /** It is the person who keeps the card as it lies. */
  readonly manualLock: boolean;
  /** What stands around the card has to leave, or has room again. */
  readonly onOrientationChange: (orientation: 'portrait' | 'landscape') => void;
  readonly reattachTick: SharedValue<number>;
}

export interface CardRotation {
  readonly animatedStyle: AnimatedStyle<ViewStyle>;
  readonly orientationAngle: Turn;
  /** How the card stands, or will stand once it has turned. */
  readonly currentOrientation: Hold;
  /** Something besides the card has room on the screen. */
  readonly isPortrait: boolean;
  /** Brings the card into line with the phone; for what was turned while the card could not follow. */
  readonly resyncOrientation: (isAnimated?: boolean) => void;
  readonly resetToPortrait: (isAnimated?: boolean) => void;
}

/** A hand on its way from one side to the other passes the upright position. */
const SETTLE_MS = 120;
/** A card that has shrunk to this leaves room for the rest of the screen. */
const PORTRAIT_SCALE_THRESHOLD = 1.2;

export function useCardRotation(options: CardRotationOptions): CardRotation {
  const { isLocked, manualLock, reattachTick } = options;
  const window = useWindowSize();
  const insets = useSafeAreaInsets();
  const margin = useTheme().spacing[BIG_CARD_MARGIN_KEY];
  const [orientationAngle, setOrientationAngle] = useState<Turn>(0);
  const [isPortrait, setPortrait] = useState(true);

  const latest = useRef({ ...options, pose: { scale: 1, shift: 0 } });
  useEffect(() => {
    const { cardLayoutY } = options;
    const place = { window, margin, cardLayoutY, safeAreaTop: insets.top, safeAreaBottom: insets.bottom };
    latest.current = { ...options, pose: getLandscapePose(place) };
  });

  const rotation = useSharedValue(0);
  const scale = useSharedValue(1);
  const shift = useSharedValue(0);
  /** Set while the card has the screen to itself. */
  const isAlone = useSharedValue(false);

  const held = useRef<Hold>(Hold.PORTRAIT);
  const applied = useRef<Turn>(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const giveRoomBack = useCallback(() => {
    // Turned again in the meantime.
    if (applied.current !== 0) {
      isAlone.value = true;
      return;
    }
    setPortrait(true);
    latest.current.onOrientationChange('portrait');
  }, [isAlone]);

  const apply = useCallback(
    (turn: Turn, isAnimated: boolean) => {
      clearTimeout(timer.current);
      const pose = turn === 0 ? { scale: 1, shift: 0 } : latest.current.pose;
      applied.current = turn;
      setOrientationAngle(turn);
      if (turn !== 0) {
        isAlone.value = true;
        setPortrait(false);
        latest.current.onOrientationChange('landscape');
      }
      if (isAnimated) {
        rotation.value = withSpring(turn, SPRING_ROTATE);
        scale.value = withSpring(pose.scale, SPRING_CHROME_SHOW);
        shift.value = withSpring(pose.shift, SPRING_ROTATE, (isFinished) => {
          if (!isFinished || turn !== 0 || !isAlone.value) return;
          isAlone.value = false;
          scheduleOnRN(giveRoomBack);
        });
        return;
      }
      rotation.value = turn;
      scale.value = pose.scale;
      shift.value = pose.shift;
      if (turn !== 0) return;
      isAlone.value = false;
      giveRoomBack();
    },
    [giveRoomBack, isAlone, rotation, scale, shift],
  );

  useAnimatedReaction(
    () => scale.value,
    (current, before) => {
      if (!isAlone.value || before === null) return;
      if (before <= PORTRAIT_SCALE_THRESHOLD || current > PORTRAIT_SCALE_THRESHOLD) return;
      isAlone.value = false;
      scheduleOnRN(giveRoomBack);
    },
  );

  /** Follows the phone as it is held once the hand has settled. */
  const settle = useCallback(
    (isAnimated: boolean) => {
      clearTimeout(timer.current);
      timer.current = setTimeout(() => {
        const turn = turnOf(held.current);
        if (isFree(latest.current.isLocked) && turn !== applied.current) apply(turn, isAnimated);
      }, SETTLE_MS);
    },
    [apply],
  );

  const resyncOrientation = useCallback(
    (isAnimated = false) => {
      if (latest.current.manualLock) return;
      const turn = turnOf(held.current);
      if (applied.current === 0 && turn !== 0) settle(isAnimated);
      else apply(turn, isAnimated);
    },
    [apply, settle],
  );
  const resetToPortrait = useCallback((isAnimated = true) => apply(0, isAnimated), [apply]);

  // The sensor rests while the card can't turn, and while nobody looks at it.
  const isWatching = useIsAppActive() && !isLocked;
  useEffect(() => {
    if (!isWatching) return undefined;
    let isFirst = true;
    return watchHold((hold) => {
      const isAtStart = isFirst;
      isFirst = false;
      if (!isTelling(hold)) return;
      held.current = hold;
      const turn = turnOf(hold);
      if (!isFree(latest.current.isLocked)) return;
      if (turn === 0) settle(true);
      else if (turn !== applied.current) apply(turn, !isAtStart);
    });
  }, [isWatching, apply, settle]);
  useEffect(
    () => () => {
      clearTimeout(timer.current);
      for (const value of [rotation, scale, shift]) cancelAnimation(value);
    },
    [rotation, scale, shift],
  );

  const before = useRef({ isLocked, manualLock });
  useEffect(() => {
    const was = before.current;
    before.current = { isLocked, manualLock };
    if (!was.isLocked || isLocked) return;
    // The person has just let go of a card that they see lying: it turns before their eyes.
    if (was.manualLock && applied.current !== 0) settle(true);
    else resyncOrientation();
  }, [isLocked, manualLock, resyncOrientation, settle]);

  const animatedStyle = useAnimatedStyle(() => {
    void reattachTick.value;
    return {
      transform: [{ translateY: shift.value }, { scale: scale.value }, { rotate: `${rotation.value * -90}deg` }],
    };
  });
  return useMemo(
    () => ({
      animatedStyle,
      orientationAngle,
      isPortrait,
      resyncOrientation,
      resetToPortrait,
      currentOrientation: holdOf(orientationAngle),
    }),
    [animatedStyle, orientationAngle, isPortrait, resyncOrientation, resetToPortrait],
  );
}

/** Nothing turns under a card that flies. */
const isFree = (isLocked: boolean): boolean => !isLocked && morphContext.value.phase === MorphPhase.IDLE;
