import { type RefObject, useEffect } from 'react';
import type { CardRenderData } from '@/cards/face/types';
import { MorphPhase, morphContext } from '@/cards/morph/context';
import type { CardStageHandle } from '../stage/CardStage';
import { type CardDetailState, canAutoFlip } from './state';

/** A code that takes longer to draw appears on a card that has turned already. */
const CODE_WITHIN_MS = 500;

interface AutomaticTurn {
  readonly state: CardDetailState;
  readonly stage: RefObject<CardStageHandle | null>;
  readonly renderData: CardRenderData | undefined;
  readonly interactable: boolean;
  /** How often the card has landed: a form that was filled in sends it here a second time. */
  readonly landings: number;
}

/** Turns a card whose back is what people open it for, once on each visit. */
export function useAutomaticTurn({ state, stage, renderData, interactable, landings }: AutomaticTurn): void {
  const isDue = canAutoFlip(state, interactable && renderData?.shouldAutoFlip === true);
  const isWaiting = Boolean(renderData?.back?.barcode) && !state.attrs.barcodeReady;
  useEffect(() => {
    if (!isDue) return undefined;
    const turn = () => {
      if (landings >= 0 && morphContext.value.phase === MorphPhase.IDLE) stage.current?.requestFlip('back');
    };
    const timer = setTimeout(turn, isWaiting ? CODE_WITHIN_MS : 0);
    return () => clearTimeout(timer);
  }, [isDue, isWaiting, landings, stage]);
}
