/**
 * Where the ghost is at each moment of its way.
 *
 * It is laid out once, at the size of the larger end, and then only moved and scaled: nothing is
 * laid out while it flies, it never looks blurred, and a flight that turns around keeps its ghost.
 */
import { type MorphContext, MorphDirection, type MorphRect } from './context';

type Way = Pick<MorphContext, 'sourceRect' | 'targetRect'>;

/** Where something starts from is not known while it is only pressed, nor always where it lands. */
export function getGhostBox({ sourceRect, targetRect }: Partial<Way>): MorphRect | null {
  'worklet';
  if (!sourceRect || !targetRect) return targetRect ?? sourceRect ?? null;
  return sourceRect.width > targetRect.width ? sourceRect : targetRect;
}

const EDGE_DEGREES = 90;

/** How far a card that turns on its way has done so. One that was called home turns back. */
export function getGhostAngle(
  { isTurning, direction }: Pick<MorphContext, 'isTurning' | 'direction'>,
  progress: number,
) {
  'worklet';
  const way = direction === MorphDirection.FORWARD ? progress : 1 - progress;
  const share = Math.min(Math.max(way, 0), 1);
  // Most of it near the end: the eye follows the picture until then.
  return isTurning ? EDGE_DEGREES * share * share : 0;
}

/** `progress` passes 1 while the spring swings, and the ghost its target with it. */
export function getGhostPlace(
  context: Way & Pick<MorphContext, 'sourceScale' | 'targetScale' | 'sourceOpacity' | 'targetOpacity'>,
  progress: number,
) {
  'worklet';
  const { sourceRect: source, sourceScale, targetScale } = context;
  const target = context.targetRect ?? source;
  const box = getGhostBox(context);
  if (!source || !target || !box) return null;
  const between = (from: number, to: number): number => from + (to - from) * progress;
  const centerX = between(source.x + source.width / 2, target.x + target.width / 2);
  const centerY = between(source.y + source.height / 2, target.y + target.height / 2);
  return {
    left: centerX - box.width / 2,
    top: centerY - box.height / 2,
    scale: between(source.width * sourceScale, target.width * targetScale) / box.width,
    opacity: between(context.sourceOpacity, context.targetOpacity),
  };
}
