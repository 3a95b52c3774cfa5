import { LAYER_SPACINGS } from '../cardMeasures';

/** How far the face of a stack lies below the top of its box, where the cards behind it show. */
export function edgeOffset(stackCount: number): number {
  const layers = Math.min(Math.max(0, stackCount - 1), LAYER_SPACINGS.length);
  return LAYER_SPACINGS.slice(0, layers).reduce<number>((sum, spacing) => sum + spacing, 0);
}

interface Edge {
  /** How many cards lie between this one and the eye. */
  readonly depth: number;
  readonly opacity: number;
  readonly borderOpacity: number;
  /** At these offsets the edge lies that far below the top of the box. */
  readonly tops: readonly [offsets: readonly number[], tops: readonly number[]];
  /** From this offset on it fades in. */
  readonly from: number;
}

const [ONE, TWO, THREE] = [2, 3, 4].map(edgeOffset) as [number, number, number];

/** The farthest first, as they are drawn. */
export const EDGES: readonly Edge[] = [
  {
    depth: 3,
    opacity: 0.3,
    borderOpacity: 0.15,
    tops: [
      [0, THREE],
      [0, 0],
    ],
    from: TWO,
  },
  {
    depth: 2,
    opacity: 0.5,
    borderOpacity: 0.3,
    tops: [
      [TWO, THREE],
      [0, THREE - TWO],
    ],
    from: ONE,
  },
  {
    depth: 1,
    opacity: 1,
    borderOpacity: 0.5,
    tops: [
      [ONE, TWO, THREE],
      [0, TWO - ONE, THREE - ONE],
    ],
    from: 0,
  },
];
