/** The moving parts of the NFC icon, in shares of its side, at a progress from 0 to 1. */
import { between } from '../scanner/frameGeometry';

type Point = readonly [x: number, y: number];
type Numbers = readonly number[];

/** The outline's corners as x, y, x, y, …; its foot lies below the icon. */
const UPRIGHT: Numbers = [
  0.6615, 1.1317, 0.3385, 1.1317, 0.2924, 1.0858, 0.2924, 0.3578, 0.3385, 0.3117, 0.6615, 0.3117, 0.7076, 0.3578,
  0.7076, 1.0858,
];
const TILTED: Numbers = [
  0.6615, 1.1317, 0.3385, 1.1317, 0.2924, 1.0858, 0.3225, 0.4384, 0.3686, 0.3924, 0.6314, 0.3924, 0.6775, 0.4384,
  0.7076, 1.0858,
];
const ROUNDING = 0.02544;

export function phonePath(side: number, progress: number): string {
  'worklet';
  const at = UPRIGHT.map((from, index) => between(from, TILTED[index] ?? from, progress) * side);
  const h = ROUNDING * side;
  const [x0 = 0, y0 = 0, x1 = 0, y1 = 0, x2 = 0, y2 = 0, x3 = 0, y3 = 0] = at;
  const [x4 = 0, y4 = 0, x5 = 0, y5 = 0, x6 = 0, y6 = 0, x7 = 0, y7 = 0] = at.slice(8);
  return (
    `M${x0} ${y0}L${x1} ${y1}C${x1 - h} ${y1} ${x2} ${y2 + h} ${x2} ${y2}` +
    `L${x3} ${y3}C${x3} ${y3 - h} ${x4 - h} ${y4} ${x4} ${y4}` +
    `L${x5} ${y5}C${x5 + h} ${y5} ${x6} ${y6 - h} ${x6} ${y6}` +
    `L${x7} ${y7}C${x7} ${y7 + h} ${x0 + h} ${y0} ${x0} ${y0}Z`
  );
}

interface Bar {
  readonly from: Numbers;
  readonly to: Numbers;
}

/** Left, right, middle, height. */
export const SCREEN_BAR: Bar = { from: [0.3007, 0.6993, 0.3836, 0.02406], to: [0.3139, 0.6861, 0.4494, 0.01203] };
export const SPEAKER: Bar = { from: [0.438, 0.566, 0.3486, 0.01805], to: [0.4564, 0.5475, 0.417, 0.01203] };

export function barShape({ from, to }: Bar, side: number, progress: number) {
  'worklet';
  const [left = 0, right = 0, middle = 0, height = 0] = from.map(
    (value, index) => between(value, to[index] ?? value, progress) * side,
  );
  return { x: left, y: middle - height / 2, width: right - left, height };
}

const SHINE: readonly (readonly Point[])[] = [
  [
    [0.6985, 0.3839],
    [0.7016, 0.694],
    [0.7069, 0.3824],
    [0.699, 0.3838],
  ],
  [
    [0.3114, 0.4345],
    [0.7016, 0.9151],
    [0.695, 0.4378],
    [0.326, 0.4359],
  ],
  [
    [0.3187, 0.6594],
    [0.7016, 0.9151],
    [0.6775, 0.4531],
    [0.3201, 0.4483],
  ],
];
const TURN = 0.7;

/** Sweeps over the screen, and gathers in its corner. */
export function shinePath(side: number, progress: number): string {
  'worklet';
  const isSweeping = progress <= TURN;
  const [from = [], to = []] = isSweeping ? SHINE : SHINE.slice(1);
  const share = isSweeping ? progress / TURN : (progress - TURN) / (1 - TURN);
  const points = from.map(([x, y], index) => {
    const [nextX, nextY] = to[index] ?? [x, y];
    return `${between(x, nextX, share) * side} ${between(y, nextY, share) * side}`;
  });
  return `M${points.join('L')}Z`;
}
