/** What happens on an opened card's screen by itself: as the card lands, as the screen comes into view, as it leaves. */
import { useFocusEffect } from '@react-navigation/native';
import { type RefObject, useCallback, useEffect, useReducer, useRef } from 'react';
import { type SharedValue, useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { CardRenderData } from '@/cards/face/types';
import { getPartyServices } from '@/core/services';
import type { StepType } from '@/data/records/cards/cardMaster';
import { MorphPhase, type MorphView, morphContext } from '@/shared/ui/morph/context';
import { takeFlipIntent } from '../flipIntent';
import type { CardStageHandle } from '../stage/CardStage';
import { useCardRotation } from '../stage/useCardRotation';
import { allowRotation, canFlip, initialState, reducer, shouldForcePortrait } from './state';
import { useAutomaticTurn } from './useAutomaticTurn';
import { useWayBack } from './useWayBack';

/** The screen that comes back has settled by then. */
const RESYNC_AFTER_MS = 220;
const FLIP_AFTER_MS = 300;

interface CardDetailMachineOptions {
  readonly cardId: string;
  readonly morphOnBack: boolean;
  readonly renderData: CardRenderData | undefined;
  readonly step: StepType;
  readonly cardWidth: number;
  readonly cardLayoutY: number;
  readonly stage: RefObject<CardStageHandle | null>;
  /** It has begun to turn on its way here. */
  readonly isTurning: boolean;
  readonly cardContainerRef: MorphView;
  readonly getCategories: () => readonly string[];
  readonly reattachTick: SharedValue<number>;
  readonly isFocused: boolean;
}

export function useCardDetailMachine({
  cardId,
  renderData,
  step,
  cardLayoutY,
  stage,
  isTurning: comesTurning,
  reattachTick,
  isFocused,
  ...wayBack
}: CardDetailMachineOptions) {
  const [state, dispatch] = useReducer(reducer, null, () => initialState(morphContext.value, cardId));
  const rotation = useCardRotation({
    cardLayoutY,
    isLocked: !allowRotation(state, step, isFocused),
    manualLock: state.attrs.manualLock,
    onOrientationChange: (orientation) => dispatch({ type: 'ORIENTATION_CHANGED', orientation }),
    reattachTick,
  });
  const { resyncOrientation, resetToPortrait } = rotation;

  const interactable = canFlip(state, step, isFocused);
  const turnAfterLanding = useAutomaticTurn({ state, stage, renderData, interactable, isTurning: comesTurning });
  const noteLanding = useCallback(() => dispatch({ type: 'MORPH_LANDED' }), []);
  const handleLanding = useCallback(() => {
    dispatch({ type: 'MORPH_LANDED' });
    turnAfterLanding();
    resyncOrientation(true);
  }, [resyncOrientation, turnAfterLanding]);
  useAnimatedReaction(
    () => morphContext.value.cardId === cardId && morphContext.value.phase !== MorphPhase.IDLE,
    (isFlying, wasFlying) => {
      if (isFlying) return;
      if (wasFlying) scheduleOnRN(handleLanding);
      // Begun, or begun anew, in the very moment of the landing, it has not seen the flight.
      else if (wasFlying === null) scheduleOnRN(noteLanding);
    },
    [cardId, handleLanding, noteLanding],
  );

  const isTurning = useRef(true);
  useEffect(() => {
    isTurning.current = renderData?.shouldAutoFlip !== false && !state.attrs.autoFlipped;
  });
  useFocusEffect(
    useCallback(() => {
      // The screen may have come late for its own card's landing.
      if (morphContext.value.phase === MorphPhase.IDLE) dispatch({ type: 'MORPH_LANDED' });
      const { engageService } = getPartyServices();
      const showsCode = () => isTurning.current || stage.current?.getIsFlipped() === true;
      engageService.setFocusedCard(cardId, showsCode);
      const timers = [setTimeout(resyncOrientation, RESYNC_AFTER_MS)];
      if (takeFlipIntent(cardId)) timers.push(setTimeout(() => stage.current?.requestFlip('back'), FLIP_AFTER_MS));
      return () => {
        engageService.setFocusedCard();
        for (const timer of timers) clearTimeout(timer);
      };
    }, [cardId, resyncOrientation, stage]),
  );

  const mustStandUpright = shouldForcePortrait(state, step);
  const isLying = useRef(false);
  const { manualLock } = state.attrs;
  useEffect(() => {
    isLying.current = rotation.orientationAngle !== 0;
  }, [rotation.orientationAngle]);
  useEffect(() => {
    if (mustStandUpright && isLying.current) resetToPortrait();
    // The lock can be opened only beside a card that lies.
    if (mustStandUpright && manualLock) dispatch({ type: 'MANUAL_LOCK_TOGGLED' });
  }, [mustStandUpright, manualLock, resetToPortrait]);

  const handleBack = useWayBack({
    ...wayBack,
    cardId,
    renderData,
    stage,
    onLeave: () => {
      // The flight starts from where the card stands upright.
      if (isLying.current) resetToPortrait(false);
      dispatch({ type: 'BACK_REQUESTED' });
    },
  });
  return { state, dispatch, rotation, interactable, handleBack };
}
