/** Turns a card over, one turn at a time. */
import { useCallback, useEffect, useRef } from 'react';
import type { SharedValue } from 'react-native-reanimated';
import type { FlipTouch } from '@/shared/ui/motion/flipGeometry';
import { useFlip } from '@/shared/ui/motion/useFlip';
import { CardMode } from './cardModes';

export interface CardFlipOptions {
  readonly mode: CardMode;
  /** Given by an owner who keeps the side himself. */
  readonly isFlipped?: boolean;
  readonly onFlip?: (isFlipped: boolean) => void;
  /** As it lands that has begun to turn in flight. */
  readonly isOnEdge?: boolean;
  readonly containerWidth: number;
  readonly interactable?: boolean;
  /** 1 while the card is turned for landscape right, -1 for landscape left. */
  readonly orientationAngle?: number;
  readonly reattachTick?: SharedValue<number>;
}

interface FlipRequestOptions {
  /** In milliseconds. A newer request takes the place of one that still waits. */
  readonly delay?: number;
  /** Turns a card back that is just being turned, from where it is. */
  readonly isInterrupting?: boolean;
  /** Called once: when the turn has ended, or at once when the card does not turn. */
  readonly onComplete?: () => void;
}

export type FlipCard = (event?: FlipTouch, options?: FlipRequestOptions) => void;

export function useCardFlip({
  mode,
  isFlipped: ownerSide,
  onFlip,
  isOnEdge,
  containerWidth,
  interactable = true,
  orientationAngle,
  reattachTick,
}: CardFlipOptions) {
  /** The turn that runs: the side it leads to, and who waits for its end. */
  const turn = useRef<{ side?: boolean; readonly onComplete?: () => void } | null>(null);
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);

  const finish = useCallback(() => {
    const ended = turn.current;
    turn.current = null;
    ended?.onComplete?.();
  }, []);

  const { flip, ...faces } = useFlip({
    isFlipped: ownerSide,
    isOnEdge,
    onFlip: (side) => {
      if (turn.current) turn.current.side = side;
      onFlip?.(side);
    },
    onAnimationComplete: finish,
    reattachTick,
  });

  // An owner who sets another side in the middle of a turn ends it, and nobody reports that end.
  useEffect(() => {
    const side = turn.current?.side;
    if (ownerSide !== undefined && side !== undefined && side !== ownerSide) finish();
  }, [ownerSide, finish]);

  const start = useRef<FlipCard>(() => undefined);
  useEffect(() => {
    start.current = (event, { onComplete, isInterrupting = false } = {}) => {
      if (mode !== CardMode.FULL || !interactable || (turn.current && !isInterrupting)) {
        onComplete?.();
        return;
      }
      finish();
      turn.current = { onComplete };
      flip(event, containerWidth, orientationAngle);
    };
  });

  const flipCard = useCallback<FlipCard>((event, options = {}) => {
    clearTimeout(waiting.current);
    if (options.delay) waiting.current = setTimeout(() => start.current(event, options), options.delay);
    else start.current(event, options);
  }, []);

  useEffect(
    () => () => {
      clearTimeout(waiting.current);
      turn.current = null;
    },
    [],
  );
  return { ...faces, flipCard };
}
