import { getCardBorderRadius } from '@/cards/cardGeometry';
import { preloadCard } from '@/cards/face/preloading';
import type { CardRenderData } from '@/cards/face/types';
import { MorphPhase, type MorphRect, morphContext } from '@/shared/ui/morph/context';
import { activateForwardMorph } from '@/shared/ui/morph/orchestrator';
import { getSourceRef } from '@/shared/ui/morph/sources';

/** The tile that was tapped. */
export interface TappedTile {
  /** Its id among the places that cards fly from. */
  readonly sourceId?: string;
  /** How far it is pressed. */
  readonly scale?: number;
  readonly width?: number;
}

const DEFAULT_WIDTH = 160;

interface AddFlight extends TappedTile {
  readonly sourceId: string;
  readonly data: CardRenderData;
  readonly targetRect: MorphRect;
  /** Opens the screen; with a card that has flown there, or plainly. */
  readonly open: (hasFlown: boolean) => void;
}

/** Rows of lists, and tiles while another card flies, open the screen plainly. */
export function flyToAddScreen({ sourceId, scale, width = DEFAULT_WIDTH, data, targetRect, open }: AddFlight): void {
  const source = getSourceRef(sourceId);
  if (!source || morphContext.value.phase !== MorphPhase.IDLE) {
    open(false);
    return;
  }
  preloadCard(data);
  activateForwardMorph({
    id: sourceId,
    element: { elementType: 'card', payload: { data } },
    source,
    borderRadius: getCardBorderRadius(width),
    scale,
    targetRect,
    readyStrategy: 'immediate',
    navigate: () => open(true),
    onReducedMotionSkip: () => open(false),
  });
}
