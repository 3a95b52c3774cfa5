/**
 * The way of a thumb that confirms when it is let go past the threshold.
 *
 * The thumb moves on the UI thread; what a move means is decided on the application thread,
 * one step after the other. A confirmation counts once the thumb has arrived, and not at all
 * when the thumb was reset, slid back or left the screen in the meantime.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import type { ScrollView } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import { useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { feel } from '@/core/events/feel';
import { DURATION_QUICK, EASING_ACCORDION } from '@/shared/ui/theme/motion';
import { initialSlideState, type SlideAction, slideReducer } from './slideState';

const SPRING_CONFIRM = { damping: 25, stiffness: 300, mass: 1, overshootClamping: false, energyThreshold: 0.01 };
const SLIDE = { duration: DURATION_QUICK, easing: EASING_ACCORDION };
const LEAST_MOVE = 5;
export const THRESHOLD = 0.6;

export interface SlideSettings {
  /** The share of the way at which letting go confirms. */
  readonly threshold?: number;
  readonly disabled?: boolean;
  /** The caller is working; turning false sends the thumb back. */
  readonly proceeding?: boolean;
  readonly onQualifyConfirm?: () => void;
  readonly onConfirm?: () => void;
  readonly onSlideStart?: () => void;
  readonly onSlideEnd?: (isQualified: boolean) => void;
  /** The scroll view around the button, which holds still during a slide. */
  readonly scrollRef?: RefObject<ScrollView | null>;
  readonly testID?: string;
}

/** `height` is the track's, `travel` how far the thumb can go. */
export function useSlide(settings: SlideSettings, height: number, travel: number) {
  const { threshold = THRESHOLD, disabled = false, proceeding = false } = settings;

  // The steps of a gesture arrive faster than the button redraws: they read and change this copy.
  const [state, setState] = useState(() => initialSlideState(proceeding));
  const current = useRef(state);
  const dispatch = (action: SlideAction) => {
    current.current = slideReducer(current.current, action);
    setState(current.current);
  };
  const latest = useRef(settings);
  useEffect(() => {
    latest.current = settings;
  });

  const x = useSharedValue(0);
  const startOffset = useSharedValue(0);
  const pressed = useSharedValue(0);
  /** The finger on the thumb no longer moves it: it has left the button, or the thumb moves by itself. */
  const isLoose = useSharedValue(false);
  /** Names the confirmation whose thumb is on its way; null when none is, or it was called off. */
  const confirmation = useRef<symbol | null>(null);

  const slideBack = () => {
    confirmation.current = null;
    isLoose.value = true;
    x.value = withTiming(0, SLIDE);
    pressed.value = withTiming(0, { duration: DURATION_QUICK });
    dispatch({ type: 'RESET' });
  };

  const confirm = () => {
    const own = Symbol('confirmation');
    confirmation.current = own;
    const arrive = () => {
      if (confirmation.current !== own) return;
      confirmation.current = null;
      // A finger may have caught the thumb on its way.
      isLoose.value = true;
      x.value = withTiming(travel, SLIDE);
      dispatch({ type: 'UPDATE_MULTIPLE', payload: { isProceeding: true, isSliding: false } });
      latest.current.onConfirm?.();
    };
    feel('impactMedium', 'slide_confirm');
    x.value = withSpring(travel, SPRING_CONFIRM, () => scheduleOnRN(arrive));
  };

  const setScrolling = (isOn: boolean) => latest.current.scrollRef?.current?.setNativeProps?.({ scrollEnabled: isOn });

  const startSlide = () => {
    dispatch({ type: 'SET_SLIDING', payload: true });
    setScrolling(false);
    latest.current.onSlideStart?.();
  };

  const isPastThreshold = (offset: number) => offset >= travel * threshold;

  const checkQualified = (offset: number) => {
    const isQualified = isPastThreshold(offset);
    if (isQualified === current.current.isQualified) return;
    feel('impactLight', 'slide_qualify');
    dispatch({ type: 'SET_QUALIFIED', payload: isQualified });
    if (isQualified) latest.current.onQualifyConfirm?.();
  };

  const endSlide = (offset: number, isLifted: boolean) => {
    if (!current.current.isSliding || !(travel > 0)) return;
    const isQualified = isLifted && isPastThreshold(offset);
    if (isQualified) confirm();
    else slideBack();
    latest.current.onSlideEnd?.(isQualified);
  };

  /** One confirmation at a time, though a browser reports one press of a key as a click and as a tap. */
  const press = () => {
    const { isSliding, isProceeding } = current.current;
    if (!isSliding && !isProceeding && !confirmation.current) confirm();
  };

  const announcePress = () => feel('impactLight', 'slide_press');
  const releaseScrolling = () => setScrolling(true);

  const isOpen = !disabled && !state.isProceeding;
  const gesture = Gesture.Pan()
    .withTestId(`${settings.testID ?? 'slide'}-thumb`)
    .enabled(isOpen)
    .minDistance(LEAST_MOVE)
    .shouldCancelWhenOutside(false)
    .onBegin(() => {
      pressed.value = withTiming(1, { duration: DURATION_QUICK });
      scheduleOnRN(announcePress);
    })
    .onStart(() => {
      startOffset.value = x.value;
      isLoose.value = false;
      scheduleOnRN(startSlide);
    })
    .onUpdate((finger) => {
      if (!isOpen || isLoose.value) return;
      // Told from the thumb, which is as high as the button and lies `x` from its left edge.
      const isInside = finger.x + x.value >= 0 && finger.y >= -height / 2 && finger.y <= height * 2;
      if (!isInside) {
        // Here already, or the next move would strand the thumb before it slides back.
        isLoose.value = true;
        scheduleOnRN(slideBack);
        return;
      }
      x.value = Math.min(travel, Math.max(0, startOffset.value + finger.translationX));
      scheduleOnRN(checkQualified, x.value);
    })
    // The system may take the touch away, for a call or another gesture: nobody has let go then.
    .onEnd((_, isLifted) => {
      if (!isLoose.value) scheduleOnRN(endSlide, x.value, isLifted);
    })
    .onFinalize(() => {
      pressed.value = withTiming(0, { duration: DURATION_QUICK });
      scheduleOnRN(releaseScrolling);
    });

  /** Anywhere on the button: head mice, eye gaze and voices can click, not drag. */
  const tap = Gesture.Tap()
    .withTestId(`${settings.testID ?? 'slide'}-tap`)
    .enabled(isOpen)
    .onEnd((_, isTap) => {
      if (isTap) scheduleOnRN(press);
    });

  const wasProceeding = useRef(proceeding);
  useEffect(() => {
    if (wasProceeding.current && !proceeding) slideBack();
    wasProceeding.current = proceeding;
  });

  useEffect(
    () => () => {
      confirmation.current = null;
    },
    [],
  );

  const { isProceeding } = state;
  const isBusy = isProceeding && !state.isSliding;
  return { x, pressed, gesture, tap, isOpen, isProceeding, isBusy, press, slideBack };
}
