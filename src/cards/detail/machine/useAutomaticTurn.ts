import { type RefObject, useCallback, useEffect, useRef } from 'react';
import type { CardRenderData } from '@/cards/face/types';
import { MorphPhase, morphContext } from '@/shared/ui/morph/context';
import type { CardStageHandle } from '../stage/CardStage';
import { type CardDetailState, canAutoFlip } from './state';

/** A code that takes longer to draw appears on a card that has turned already. */
const CODE_WITHIN_MS = 500;

interface AutomaticTurn {
  readonly state: CardDetailState;
  readonly stage: RefObject<CardStageHandle | null>;
  readonly renderData: CardRenderData | undefined;
  readonly interactable: boolean;
  /** It lands on its edge, where nothing of it can be seen: its code may come later. */
  readonly isTurning: boolean;
}

/**
 * Turns a card whose back is what people open it for, once on each visit. A form that was filled in over
 * the screen sends the card here a second time: the answer is to be called when it has landed.
 */
export function useAutomaticTurn({ state, stage, renderData, interactable, isTurning }: AutomaticTurn): () => void {
  const isDue = canAutoFlip(state, interactable && renderData?.shouldAutoFlip === true);
  const isWaiting = !isTurning && Boolean(renderData?.back?.barcode) && !state.attrs.barcodeReady;
  const isPostponed = useRef(false);
  useEffect(() => {
    if (!isDue) return undefined;
    const turn = () => {
      isPostponed.current = morphContext.value.phase !== MorphPhase.IDLE;
      if (!isPostponed.current) stage.current?.requestFlip('back');
    };
    const timer = setTimeout(turn, isWaiting ? CODE_WITHIN_MS : 0);
    return () => clearTimeout(timer);
  }, [isDue, isWaiting, stage]);
  return useCallback(() => {
    if (isPostponed.current) stage.current?.requestFlip('back');
    isPostponed.current = false;
  }, [stage]);
}
