/** Draws the tiles of a map: an invented city with streets, houses, parks and water, for browsers without a network. */
import { bend, chance, greenAt, heightAt, LEVEL, MOST_BEND, type Point, quartersWithin } from './ground';

const SIZE = 256;
/** Between two streets. */
const BLOCK = 64;
/** Each so many streets a wider one. */
const AVENUE = 6;
/** From afar only each so many avenues are drawn, and of those some have gaps. */
const MAIN = 2;
/** Of the main ones. */
const MOTORWAY = 5;

const PALETTES = {
  light: {
    land: '#f3f1ec',
    water: '#aed3ea',
    park: '#cfe6c3',
    house: '#e4e0d8',
    edge: '#ddd8ce',
    street: '#ffffff',
    avenue: '#fdf0c8',
    motorway: '#f6cf8a',
    text: '#5d5a54',
    halo: '#ffffff',
  },
  dark: {
    land: '#22262b',
    water: '#16303f',
    park: '#253a2c',
    house: '#2b3036',
    edge: '#191c20',
    street: '#3a4048',
    avenue: '#4c5159',
    motorway: '#6b6047',
    text: '#b9bec6',
    halo: '#1b1e22',
  },
} as const;
type Palette = (typeof PALETTES)[keyof typeof PALETTES];

const FIRST = ['Lantern', 'Harbour', 'Saffron', 'Willow', 'Copper', 'Orchid', 'Mill', 'Station', 'Pepper', 'Heron'];
const SECOND = ['Street', 'Road', 'Avenue', 'Lane', 'Walk'];
const nameOf = (line: number, salt: number): string =>
  `${FIRST[Math.floor(chance(line, salt) * FIRST.length)]} ${SECOND[Math.floor(chance(line, salt, 1) * SECOND.length)]}`;

interface Frame {
  /** The tile's upper left corner on the ground. */
  readonly from: Point;
  /** Pixels of the tile for one of the ground. */
  readonly scale: number;
  readonly palette: Palette;
}

const round = (value: number): number => Math.round(value * 10) / 10;
const place = ({ from, scale }: Frame, { x, y }: Point): string =>
  `${round((x - from.x) * scale)} ${round((y - from.y) * scale)}`;
const line = (frame: Frame, points: readonly Point[]): string =>
  `M${points.map((point) => place(frame, point)).join('L')}`;

const fill = (color: string, paths: readonly string[]): string =>
  paths.length > 0 ? `<path fill="${color}" d="${paths.join('')}"/>` : '';
const stroke = (color: string, width: number, paths: readonly string[]): string =>
  paths.length > 0 ? `<path stroke="${color}" stroke-width="${round(width)}" d="${paths.join('')}"/>` : '';

/** The part of each small square where the value is below 0, cut where it passes that. */
function drawArea(frame: Frame, color: string, valueAt: (point: Point) => number): string {
  const cells = 32;
  const step = SIZE / cells / frame.scale;
  const at = (column: number, row: number): Point => ({
    x: frame.from.x + column * step,
    y: frame.from.y + row * step,
  });
  const heights = Array.from({ length: cells + 1 }, (_, row) =>
    Array.from({ length: cells + 1 }, (_unused, column) => valueAt(at(column, row))),
  );
  const paths: string[] = [];
  for (let row = 0; row < cells; row += 1) {
    for (let column = 0; column < cells; column += 1) {
      const corners = [
        [column, row],
        [column + 1, row],
        [column + 1, row + 1],
        [column, row + 1],
      ].map(([x = 0, y = 0]) => ({ point: at(x, y), height: heights[y]?.[x] ?? 1 }));
      if (corners.every(({ height }) => height > 0)) continue;
      const shore = corners.flatMap(({ point, height }, index) => {
        const next = corners[(index + 1) % corners.length];
        const wet = height <= 0 ? [point] : [];
        if (!next || height > 0 === next.height > 0) return wet;
        const share = height / (height - next.height);
        const { x, y } = next.point;
        return [...wet, { x: point.x + (x - point.x) * share, y: point.y + (y - point.y) * share }];
      });
      paths.push(`${line(frame, shore)}Z`);
    }
  }
  // The line closes the seams between the squares.
  return paths.length > 0 ? `<path fill="${color}" stroke="${color}" stroke-width="0.7" d="${paths.join('')}"/>` : '';
}

interface Plan {
  /** Crossings by column and row, with one more on each side than the tile shows. */
  readonly crossing: (column: number, row: number) => Point;
  readonly columns: readonly number[];
  readonly rows: readonly number[];
}

function planOf({ from, scale }: Frame, spacing: number): Plan {
  const known = new Map<string, Point>();
  const range = (start: number): number[] => {
    const first = Math.floor((start - MOST_BEND) / spacing);
    const last = Math.ceil((start + SIZE / scale + MOST_BEND) / spacing);
    return Array.from({ length: last - first + 1 }, (_, index) => first + index);
  };
  return {
    columns: range(from.x),
    rows: range(from.y),
    crossing(column, row) {
      const key = `${column} ${row}`;
      const point = known.get(key) ?? bend({ x: column * spacing, y: row * spacing });
      known.set(key, point);
      return point;
    },
  };
}

const between = (from: Point, to: Point, share: number): Point => ({
  x: from.x + (to.x - from.x) * share,
  y: from.y + (to.y - from.y) * share,
});

/** Parks and houses, each within its block. */
function drawBlocks(frame: Frame, { crossing, columns, rows }: Plan): string {
  const parks: string[] = [];
  const houses: string[] = [];
  for (const column of columns) {
    for (const row of rows) {
      const [a, b] = [crossing(column, row), crossing(column + 1, row)];
      const [c, d] = [crossing(column, row + 1), crossing(column + 1, row + 1)];
      const inside = (x: number, y: number): Point => between(between(a, b, x), between(c, d, x), y);
      const box = (left: number, top: number, right: number, bottom: number): string =>
        `${line(frame, [inside(left, top), inside(right, top), inside(right, bottom), inside(left, bottom)])}Z`;
      if (greenAt(inside(0.5, 0.5)) > 0) continue;
      // Small ones fill a few blocks.
      if (chance(Math.floor(column / 3), Math.floor(row / 2), 20) < 0.04) {
        parks.push(box(0, 0, 1, 1));
        continue;
      }
      if (frame.scale < 1) continue;
      const lots = 3;
      for (let lot = 0; lot < lots * 2; lot += 1) {
        const luck = chance(column * 8 + lot, row, 21);
        if (luck < 0.12) continue;
        const left = 0.1 + ((lot % lots) * 0.84) / lots;
        const top = lot < lots ? 0.1 : 0.56;
        houses.push(box(left, top, left + 0.2 + luck * 0.05, top + 0.22 + luck * 0.12));
      }
    }
  }
  return fill(frame.palette.park, parks) + fill(frame.palette.house, houses);
}

/** Whether there is a street on the plan's line of that number, on the piece that begins at its crossing `along`. */
type IsBuilt = (across: number, along: number, salt: number) => boolean;

const everywhere: IsBuilt = () => true;
/** With larger blocks here and there. */
const mostly: IsBuilt = (across, along, salt) => chance(across, along, salt) < 0.8;
const eachOf =
  (count: number, share = 1): IsBuilt =>
  (across, along, salt) =>
    across % count === 0 && chance(across, Math.floor(along / count), salt) < share;

/** Pieces of street from crossing to crossing. */
function findStreets(frame: Frame, { crossing, columns, rows }: Plan, isBuilt: IsBuilt): string[] {
  const streets: string[] = [];
  for (const column of columns) {
    for (const row of rows) {
      if (isBuilt(row, column, 30)) streets.push(line(frame, [crossing(column, row), crossing(column + 1, row)]));
      if (isBuilt(column, row, 31)) streets.push(line(frame, [crossing(column, row), crossing(column, row + 1)]));
    }
  }
  return streets;
}

/** Pixels between two quarters that are both named. */
const NAME_ROOM = 90;

interface Label {
  readonly text: string;
  readonly at: Point;
  readonly angle?: number;
  readonly size: number;
}

/** Drawn by each tile that it reaches into, so that no edge cuts it. */
function drawLabel(frame: Frame, { text, at, angle = 0, size }: Label): string {
  const [x, y] = place(frame, at).split(' ');
  return `<text x="${x}" y="${y}" font-size="${size}" transform="rotate(${round(angle)} ${x} ${y})">${text}</text>`;
}

function nameAvenues({ scale }: Frame, { crossing, columns, rows }: Plan): Label[] {
  if (scale < 0.5) return [];
  return columns.flatMap((column) =>
    rows.flatMap((row): Label[] => {
      const isAcross = (column + row) % 2 === 0;
      const [from, to] = [crossing(column, row), isAcross ? crossing(column + 1, row) : crossing(column, row + 1)];
      if (heightAt(between(from, to, 0.5)) < 0) return [];
      const angle = (Math.atan2(to.y - from.y, to.x - from.x) * 180) / Math.PI;
      const text = isAcross ? nameOf(row, 41) : nameOf(column, 42);
      return [{ text, at: between(from, to, 0.5), angle: angle > 90 ? angle - 180 : angle, size: 10 }];
    }),
  );
}

export function drawTile(zoom: number, column: number, row: number, look: keyof typeof PALETTES): string {
  const scale = 2 ** (zoom - LEVEL);
  const side = SIZE / scale;
  const frame: Frame = { from: { x: column * side, y: row * side }, scale, palette: PALETTES[look] };
  const { palette } = frame;
  const width = (metres: number, least: number): number => Math.max(least, metres * scale);

  const parts = [`<rect width="${SIZE}" height="${SIZE}" fill="${palette.land}"/>`];
  const labels: Label[] = [];
  const blocks = zoom >= 14 ? planOf(frame, BLOCK) : null;
  if (blocks) {
    parts.push(drawBlocks(frame, blocks));
    const streets = findStreets(frame, blocks, mostly);
    if (zoom >= 16) parts.push(stroke(palette.edge, width(8, 1) + 1.5, streets));
    parts.push(stroke(palette.street, width(8, 1), streets));
  }
  // Narrow streets end at woods and water.
  if (zoom >= 9) parts.push(drawArea(frame, palette.park, (point) => -greenAt(point)));
  parts.push(drawArea(frame, palette.water, heightAt));
  // Wide roads have bridges.
  const main = planOf(frame, BLOCK * AVENUE * MAIN);
  if (zoom >= 11) {
    const isNear = zoom >= 14;
    const plan = isNear ? planOf(frame, BLOCK * AVENUE) : main;
    const avenues = findStreets(frame, plan, isNear ? everywhere : eachOf(2 ** (13 - zoom), 0.65));
    parts.push(stroke(palette.edge, width(15, 1.5) + 1.5, avenues), stroke(palette.avenue, width(15, 1.5), avenues));
    if (isNear) labels.push(...nameAvenues(frame, plan));
  }
  if (zoom >= 8) {
    parts.push(stroke(palette.motorway, width(20, zoom >= 11 ? 2.5 : 1), findStreets(frame, main, eachOf(MOTORWAY))));
  }
  if (zoom >= 10) {
    const reach = 100 / scale;
    const from = { x: frame.from.x - reach, y: frame.from.y - reach };
    const to = { x: frame.from.x + side + reach, y: frame.from.y + side + reach };
    // Below the place itself, where pins stand.
    const below = 14 / scale;
    const quarters = quartersWithin(from, to, NAME_ROOM / scale);
    labels.push(...quarters.map(({ name, x, y }) => ({ text: name, at: { x, y: y + below }, size: 13 })));
  }
  const text = `fill="${palette.text}" stroke="${palette.halo}" stroke-width="3" paint-order="stroke" text-anchor="middle" dominant-baseline="middle" font-family="sans-serif"`;
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" viewBox="0 0 ${SIZE} ${SIZE}">` +
    `<g fill="none" stroke-linecap="round" stroke-linejoin="round">${parts.join('')}</g>` +
    `<g ${text}>${labels.map((label) => drawLabel(frame, label)).join('')}</g></svg>`
  );
}
