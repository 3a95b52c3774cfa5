/**
 * The lie of an invented land that covers the whole earth: where there is water, and how the streets
 * bend. Everything follows from a place alone, so that neighbouring tiles fit each other.
 *
 * Distances are pixels of zoom level 16, some two metres each.
 */
import { CITIES } from '../world/places';

export interface Point {
  readonly x: number;
  readonly y: number;
}

export const LEVEL = 16;
const WORLD = 256 * 2 ** LEVEL;

export function toGround(lat: number, lng: number): Point {
  const sine = Math.sin((lat * Math.PI) / 180);
  return {
    x: WORLD * (lng / 360 + 0.5),
    y: WORLD * (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)),
  };
}

/** The same number between 0 and 1 for the same whole numbers. */
export function chance(x: number, y: number, salt = 0): number {
  let mixed = Math.imul(x | 0, 374_761_393) ^ Math.imul(y | 0, 668_265_263) ^ Math.imul(salt, 2_147_483_647);
  mixed = Math.imul(mixed ^ (mixed >>> 13), 1_274_126_177);
  return ((mixed ^ (mixed >>> 16)) >>> 0) / 2 ** 32;
}

const soften = (share: number): number => share * share * (3 - 2 * share);

/** Gentle hills between -1 and 1, `size` from one to the next. */
export function hills({ x, y }: Point, size: number, salt: number): number {
  const [column, row] = [Math.floor(x / size), Math.floor(y / size)];
  const [right, down] = [soften(x / size - column), soften(y / size - row)];
  const across = (line: number): number => {
    const from = chance(column, line, salt);
    return from + (chance(column + 1, line, salt) - from) * right;
  };
  return 2 * (across(row) + (across(row + 1) - across(row)) * down) - 1;
}

/** From the south on: pins stand upright, and cover no name that lies below them. */
const QUARTERS = CITIES.flatMap(({ quarters }) =>
  quarters.map(([name, lat, lng]) => ({ name, ...toGround(lat, lng) })),
).sort((one, other) => other.y - one.y);

/** Those that have `room` around them; of two that are closer only the first. */
export const quartersWithin = (from: Point, to: Point, room: number) =>
  QUARTERS.filter(
    ({ x, y }, index) =>
      x > from.x &&
      x < to.x &&
      y > from.y &&
      y < to.y &&
      !QUARTERS.slice(0, index).some((other) => Math.hypot(other.x - x, other.y - y) < room),
  );

/** Nobody opens a shop in the sea. */
const DRY_RADIUS = 700;

/** Above 0 on land. The sea is low ground; rivers run where other hills have their slopes' middle. */
export function heightAt(point: Point): number {
  const sea = 0.25 + 0.7 * hills(point, 24_000, 1) + 0.3 * hills(point, 6000, 2) + 0.08 * hills(point, 900, 3);
  const river = Math.abs(hills(point, 9000, 4) + 0.15 * hills(point, 1500, 5)) * 4 - 0.06;
  const natural = Math.min(sea, river);
  if (natural > 0.5) return natural;
  const nearest = Math.min(...QUARTERS.map(({ x, y }) => Math.hypot(x - point.x, y - point.y)));
  return Math.max(natural, 1.5 - nearest / DRY_RADIUS);
}

/** Above 0 in parks and woods. */
export const greenAt = (point: Point): number =>
  hills(point, 3200, 10) + 0.5 * hills(point, 1100, 11) + 0.12 * hills(point, 300, 12) - 0.62;

/** Where a crossing of the plan lies on the ground: no city keeps its streets straight for long. */
export function bend({ x, y }: Point): Point {
  const at = { x, y };
  return {
    x: x + 260 * hills(at, 2600, 6) + 18 * hills(at, 300, 7),
    y: y + 260 * hills(at, 2600, 8) + 18 * hills(at, 300, 9),
  };
}
/** How far `bend` may move a crossing. */
export const MOST_BEND = 280;
