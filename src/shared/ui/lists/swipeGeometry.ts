/** What a swiped row uncovers, by how far it was dragged. All of it is worked out on the UI thread. */

const PILL_DIAMETER = 50;
/** Kept free above and below the pill, together. */
const PILL_VERTICAL_PADDING = 16;
const PILL_PADDING = 10;
const ICON_SIZE_RATIO = 0.4;
/** The glyph is drawn at this size and scaled from there. */
export const ICON_SIZE = 18;

export interface Swipe {
  /** Points to the left; the direction does not matter. */
  readonly distance: number;
  /** 0 while nobody has measured the row. */
  readonly rowHeight: number;
  /** From here on a full swipe stretches the pill. */
  readonly actionWidth: number;
  /** Letting go beyond it deletes; infinite where only the pill does. */
  readonly fullSwipe: number;
}

export interface Pill {
  readonly areaWidth: number;
  readonly width: number;
  readonly height: number;
  /** Keeps the glyph beside the row once letting go deletes; before, it is in the middle. */
  readonly inset: number;
  readonly opacity: number;
  readonly glyphScale: number;
}

export function layOutPill({ distance, rowHeight, actionWidth, fullSwipe }: Swipe): Pill {
  'worklet';
  const dragged = Math.abs(distance);
  const room = rowHeight > 0 ? Math.max(0, rowHeight - PILL_VERTICAL_PADDING) : PILL_DIAMETER;
  const full = Math.min(PILL_DIAMETER, room);
  const restingWidth = full + 2 * PILL_PADDING;
  const share = Math.min(1, dragged / restingWidth);
  const diameter = full * share;
  const canStretch = Number.isFinite(fullSwipe);
  const width = canStretch && dragged > actionWidth ? Math.max(diameter, dragged - (actionWidth - full)) : diameter;
  return {
    areaWidth: canStretch ? Math.max(restingWidth, dragged) : restingWidth,
    width,
    height: diameter,
    inset: dragged > fullSwipe ? width - diameter : 0,
    opacity: share,
    glyphScale: ((0.2 + 0.8 * share) * full * ICON_SIZE_RATIO) / ICON_SIZE,
  };
}
