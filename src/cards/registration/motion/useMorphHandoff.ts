/**
 * Hands a new card over from the form that got it to the screen that shows it: a tick, then the card
 * flies, while the form dissolves and the next screen opens below.
 *
 * It always ends, and tells once that it has: when the flight has landed, when nothing can fly, and
 * when a flight gets lost. Whoever waits for the end keeps the whole app covered.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { View, ViewStyle } from 'react-native';
import {
  type AnimatedRef,
  type AnimatedStyle,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { CardFaceData } from '@/cards/CardFront';
import { emitSystemEvent, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { logger } from '@/core/log/logger';
import { ghostContentReady, MorphPhase, type MorphRect, morphContext } from '@/shared/ui/morph/context';
import { activateForwardMorph } from '@/shared/ui/morph/orchestrator';
import { getSourceOpacity } from '@/shared/ui/morph/useSharedElementSource';
import { DURATION_ENTRANCE, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';

const EMITTER = 'useMorphHandoff';
const TICK_MS = 250;
/** A flight that has not landed by then never will. */
const END_WITHIN_MS = 5000;
const DISSOLVE = { duration: DURATION_ENTRANCE, reduceMotion: ESSENTIAL_MOTION };

const log = logger(EMITTER);

export interface MorphHandoff {
  readonly masterId: string;
  /** The card as it is drawn; without one it is handed over without a flight. */
  readonly cardData: CardFaceData | undefined;
  readonly cardRef: AnimatedRef<View>;
  /** How small the card is drawn in the view of `cardRef`. */
  readonly cardScale: number;
  readonly sourceRadius: number;
  readonly targetRect: MorphRect;
  /** Opacities of what is left behind. */
  readonly dissolving: readonly SharedValue<number>[];
  /** Opens the card's screen. */
  readonly onComplete: (cardId: string) => void;
  /** Takes away what is left behind. */
  readonly onDismiss: () => void;
}

export interface MorphHandoffResult {
  readonly handleFormSuccess: (cardId: string) => void;
  readonly formTickVisible: boolean;
  /** For the card in the form, which the flying one replaces. */
  readonly cardStyle: AnimatedStyle<ViewStyle>;
}

export function useMorphHandoff(given: MorphHandoff): MorphHandoffResult {
  const latest = useRef(given);
  useEffect(() => {
    latest.current = given;
  });
  const [formTickVisible, setTickVisible] = useState(false);
  const progress = useRef<'idle' | 'started' | 'completed' | 'ended'>('idle');
  const shownAt = useRef(Date.now());
  const timers = useRef<Array<ReturnType<typeof setTimeout>>>([]);
  useEffect(() => () => timers.current.forEach(clearTimeout), []);
  const activeCardId = useSharedValue('');

  const complete = useCallback((cardId: string): void => {
    if (progress.current !== 'started') return;
    progress.current = 'completed';
    latest.current.onComplete(cardId);
  }, []);
  const end = useCallback(
    (cardId: string): void => {
      complete(cardId);
      if (progress.current !== 'completed') return;
      progress.current = 'ended';
      timers.current.forEach(clearTimeout);
      latest.current.onDismiss();
      emitSystemEvent(Events.UI_MORPH_COMPLETED, { cardId }, undefined, EMITTER);
    },
    [complete],
  );

  const { dissolving } = given;
  useAnimatedReaction(
    () => morphContext.value,
    ({ cardId, phase }, before) => {
      if (!activeCardId.value || cardId !== activeCardId.value || !before || before.phase === phase) return;
      if (phase === MorphPhase.ANIMATING) {
        for (const opacity of dissolving) opacity.value = withTiming(0, DISSOLVE);
      }
      if (phase === MorphPhase.IDLE) scheduleOnRN(end, cardId);
    },
    [dissolving, end],
  );
  const cardStyle = useAnimatedStyle(() => {
    const context = morphContext.value;
    const isMine = activeCardId.value !== '' && context.cardId === activeCardId.value;
    return { opacity: isMine ? getSourceOpacity(context, ghostContentReady.value) : 1 };
  });

  const fly = (cardId: string, data: CardFaceData): void => {
    const { cardRef, cardScale, sourceRadius, targetRect } = latest.current;
    const skip = (): void => end(cardId);
    activateForwardMorph({
      id: cardId,
      element: { elementType: 'card', payload: { data } },
      source: cardRef,
      borderRadius: sourceRadius,
      scale: cardScale,
      targetRect,
      readyStrategy: 'immediate',
      // Called without a flight, too, when there is nothing to measure.
      navigate: () => (morphContext.value.phase === MorphPhase.IDLE ? skip() : complete(cardId)),
      onReducedMotionSkip: skip,
    });
  };

  const handleFormSuccess = (cardId: string): void => {
    if (progress.current !== 'idle') {
      log.warn('handleFormSuccess blocked — already navigating', { cardId });
      return;
    }
    progress.current = 'started';
    activeCardId.value = cardId;
    const { masterId, cardData } = latest.current;
    const durationMs = Date.now() - shownAt.current;
    globalEventEmitter.emit(Events.CARD_ZARBO_DISMISS, { cardId, masterId, durationMs }, EMITTER);
    if (!cardData) {
      end(cardId);
      return;
    }
    feel('notificationSuccess');
    setTickVisible(true);
    timers.current = [
      setTimeout(() => fly(cardId, { ...cardData, id: cardId }), TICK_MS),
      setTimeout(() => end(cardId), END_WITHIN_MS),
    ];
  };

  return { handleFormSuccess, formTickVisible, cardStyle };
}
