/** How many codes the reader misses that people hold before the camera as they are: bent, dark, half covered. */
import type { Barcode } from '@/scanning/drawing/drawBarcode';
import type { GreyPicture } from '@/scanning/testing/photograph';
import type { Measure } from './support/measures';

/**
 * A code counts as read only if the reader returns exactly this value. Check digits, as the last 1
 * of the EAN13, and the start and stop letters of the CODABAR are therefore written out.
 */
const CODES: readonly Barcode[] = [
  { type: 'QRCODE', value: 'https://code.orvik.example/8f14e45f?p=s0meL0ngTextThatIsSealed' },
  { type: 'AZTEC', value: 'HARBOUR-33' },
  { type: 'DATAMATRIX', value: 'SB-2044-8812' },
  { type: 'PDF417', value: 'FERRY 20 4471 2' },
  { type: 'CODE128', value: 'MB-7730-1182' },
  { type: 'CODE39', value: 'GYM-0042-X' },
  { type: 'CODE93', value: 'LIB4471' },
  { type: 'CODABAR', value: 'A40156B' },
  { type: 'ITF', value: '12345678' },
  { type: 'EAN13', value: '4006381333931' },
  { type: 'EAN8', value: '96385074' },
  { type: 'UPCA', value: '036000291452' },
  { type: 'UPCE', value: '01234565' },
];
/**
 * With 13 codes this makes 52 readings for each way, so a single miss weighs about 1.9 %.
 */
const ROUNDS = 4;

/** The same chances at each run, so that two runs can be compared. */
function dice(seed: number): () => number {
  let state = seed;
  return () => {
    // The next state depends on nothing but the last, which is what makes a run repeatable. Seed 1
    // leads to 1103527590, and so to a first chance of about 0.514. The remainder keeps results
    // from 0 to just below 1.
    state = (state * 1103515245 + 12345) % 2147483648;
    return state / 2147483648;
  };
}
type Chance = ReturnType<typeof dice>;
/**
 * Takes one number from the dice at each call, so adding or reordering calls changes all that is
 * drawn after them.
 */
const within = (chance: Chance, from: number, to: number): number => from + (to - from) * chance();

/**
 * Mixes the four points around a place by nearness: at x = 2.25, column 2 counts for three
 * quarters and column 3 for one. Without this, turned bars would get jagged edges.
 */
function lightAt({ width, height, light }: GreyPicture, x: number, y: number): number {
  const [left, top] = [Math.floor(x), Math.floor(y)];
  // Beyond its edges the picture goes on as white paper, so callers may ask for places outside it.
  const at = (column: number, row: number) =>
    column < 0 || row < 0 || column >= width || row >= height ? 255 : (light[row * width + column] ?? 255);
  const [right, down] = [x - left, y - top];
  return (
    (at(left, top) * (1 - right) + at(left + 1, top) * right) * (1 - down) +
    (at(left, top + 1) * (1 - right) + at(left + 1, top + 1) * right) * down
  );
}

/** Draws a picture anew from where each of its points comes from, in shares from -1 to 1 of the middle. */
function redraw(picture: GreyPicture, source: (x: number, y: number) => readonly [x: number, y: number]): GreyPicture {
  // The new picture is as wide and high as the diagonal of the old one, so that no corner is cut
  // off when it is turned. 300 by 400 points become 500 by 500.
  const side = Math.ceil(Math.hypot(picture.width, picture.height));
  const light = new Uint8ClampedArray(side * side);
  const half = side / 2;
  for (let index = 0; index < light.length; index += 1) {
    // Goes from each new point back to its source, so no point is left without a value. Shares are
    // scaled by the same half on both axes and the middle stays the middle: with 300 by 400
    // points, share 0 is column 150 and row 200.
    const [x, y] = source((index % side) / half - 1, Math.floor(index / side) / half - 1);
    light[index] = lightAt(picture, x * half + picture.width / 2, y * half + picture.height / 2);
  }
  return { width: side, height: side, light };
}

/**
 * Here x and y run from 0 at the top left to just below 1, unlike the shares in `redraw`, which
 * are 0 in the middle.
 */
function relight(picture: GreyPicture, change: (level: number, x: number, y: number) => number): GreyPicture {
  const { width, height, light } = picture;
  return {
    ...picture,
    light: light.map((level, at) => change(level, (at % width) / width, Math.floor(at / width) / height)),
  };
}

const turned = (picture: GreyPicture, chance: Chance): GreyPicture => {
  // In radians, about 20 degrees to either side. Drawn once before redrawing, since all points
  // must turn by the same angle.
  const angle = within(chance, -0.35, 0.35);
  return redraw(picture, (x, y) => [
    x * Math.cos(angle) - y * Math.sin(angle),
    x * Math.sin(angle) + y * Math.cos(angle),
  ]);
};

/** Each way is what a hand, a lamp or a cup does to a code. */
const WAYS: Readonly<Record<string, (picture: GreyPicture, chance: Chance) => GreyPicture>> = {
  'as printed': (picture) => picture,
  turned,
  'from the side': (picture, chance) => {
    // With a lean of 0.35 the source is stretched by 1 / 0.65 at the bottom and by 1 / 1.35 at the
    // top, so the code looks smaller towards the bottom. The divisor stays above zero as long as
    // the lean is below 1.
    const lean = within(chance, 0.15, 0.35);
    return redraw(picture, (x, y) => [x / (1 - lean * y), y / (1 - lean * y)]);
  },
  'around a cup': (picture, chance) => {
    const bend = within(chance, 0.5, 0.9);
    // The arcsine reaches farther out near the sides, so bars crowd together there: with a bend of
    // 0.9, share 1 reads from about 1.24. The square of x curves level lines.
    return redraw(picture, (x, y) => [Math.asin(Math.max(-1, Math.min(1, x * bend))) / bend, y + 0.08 * x * x]);
  },
  'in the dark': (picture, chance) => {
    // Black becomes the floor and white the floor plus the span, at most 85 before the grain that
    // the next step draws for each point anew.
    const [floor, span] = [within(chance, 5, 25), within(chance, 35, 60)];
    return relight(picture, (level) => floor + (level / 255) * span + within(chance, -8, 8));
  },
  'under a lamp': (picture, chance) => {
    const [atX, atY] = [chance(), chance()];
    // In the middle of the light black rises to 170, while white far from it is only about 187, so
    // one threshold for the whole picture hardly tells them apart.
    return relight(
      picture,
      (level, x, y) => 60 + level * 0.5 + 110 * Math.exp(-12 * ((x - atX) ** 2 + (y - atY) ** 2)),
    );
  },
  'out of focus': (picture, chance) => {
    const far = within(chance, 0.6, 1.4);
    // 25 places in a square around each point, averaged below. They lie fractions of a point
    // apart, which works because `lightAt` mixes neighbours.
    const around = [-1, -0.5, 0, 0.5, 1].flatMap((x) => [-1, -0.5, 0, 0.5, 1].map((y) => [x * far, y * far] as const));
    const { width } = picture;
    const light = picture.light.map((_, at) => {
      const [x, y] = [at % width, Math.floor(at / width)];
      return around.reduce((sum, [dx, dy]) => sum + lightAt(picture, x + dx, y + dy), 0) / around.length;
    });
    return { ...picture, light };
  },
  'behind a thumb': (picture, chance) => {
    const [isLeft, reach] = [chance() < 0.5, within(chance, 0.15, 0.22)];
    // Measures from a lower corner, left or right, and paints a quarter circle in one even grey.
    return relight(picture, (level, x, y) => (Math.hypot(isLeft ? x : 1 - x, 1 - y) < reach ? 150 : level));
  },
};

export async function measure(): Promise<Measure[]> {
  const { drawBarcode } = await import('@/scanning/drawing/drawBarcode');
  const { photograph, toPixels } = await import('@/scanning/testing/photograph');
  const { findCodes } = await import('@/platform/imageCodes/zxing');
  const { CODE_FORMATS } = await import('@/platform/imageCodes/types');
  // Each code is drawn and photographed once. All ways and rounds start from that same picture, so
  // a way must return a new one instead of changing it.
  const printed = await Promise.all(
    CODES.map(async (code) => ({ ...code, picture: photograph(await drawBarcode(code), code.type) })),
  );

  const measures: Measure[] = [];
  for (const [name, disturb] of Object.entries(WAYS)) {
    const missed = new Map<string, number>();
    for (let round = 0; round < ROUNDS; round += 1) {
      for (const [index, { type, value, picture }] of printed.entries()) {
        // Round 2 of the code at index 5 gets seed 206. Seeds don't clash while there are fewer
        // than 100 codes, and each way starts from the same ones.
        const seen = toPixels(disturb(picture, dice(1 + round * 100 + index)));
        // All formats are asked for, so the reader isn't told which type it has before it.
        const found = await findCodes(seen, CODE_FORMATS);
        if (!found.some(({ text }) => text === value)) missed.set(type, (missed.get(type) ?? 0) + 1);
      }
    }
    const count = [...missed.values()].reduce((sum, each) => sum + each, 0);
    const detail = [...missed].map(([type, times]) => `${type} ${times}`).join(', ');
    // 13 misses of 52 make 25 %. The detail names only types with a miss and stays empty if there
    // was none.
    measures.push({
      name: `missed ${name}`,
      value: (100 * count) / (ROUNDS * CODES.length),
      unit: '%',
      detail: detail && `of ${ROUNDS} each: ${detail}`,
    });
  }
  return measures;
}
