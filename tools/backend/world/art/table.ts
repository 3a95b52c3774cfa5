/** Pictures of what people eat and drink, and of the shops around the corner. */
import {
  type BrandArt,
  background,
  circle,
  gradient,
  group,
  HEIGHT,
  line,
  path,
  polar,
  rect,
  round,
  text,
  times,
  WIDTH,
} from './shapes';

/** A wren, small and round, its tail up. */
const wren = (body: string, wing: string, belly: string): string =>
  path('M-62 -10C-78 -34 -86 -62 -82 -86C-66 -74 -52 -54 -44 -30Z', wing) +
  path('M-66 4C-66 -36 -24 -56 14 -50C30 -78 72 -74 74 -42C76 -10 56 40 4 44C-34 46 -64 32 -66 4Z', body) +
  path('M74 -44L104 -36L73 -30Z', '#E3A13B') +
  path('M24 -6C46 -14 64 -22 73 -34C76 -4 54 42 4 44C-8 44 0 6 24 -6Z', belly) +
  path('M-46 -4C-30 -26 8 -24 20 -6C8 16 -28 22 -46 -4Z', wing) +
  circle(50, -46, 6, '#1B1B1B') +
  circle(52, -48, 2, '#fff') +
  line('M-4 44V66M-4 66H14M20 40V62M20 62H38', '#E3A13B', 5);

/** A teapot from the side. */
const pot = (fill: string, shade: string, rim: string): string =>
  line('M-118 -30C-196 -48 -196 70 -104 62', fill, 24) +
  path('M98 26C150 22 142 -46 196 -62L214 -36C180 -16 186 66 112 84Z', fill) +
  path('M-128 10C-128 -70 -74 -104 0 -104S128 -70 128 10C128 86 76 118 0 118S-128 86 -128 10Z', fill) +
  path('M24 -102C92 -92 128 -60 128 10C128 86 76 118 0 118C84 96 98 -40 24 -102Z', shade, 'opacity=".55"') +
  path('M-62 -96C-40 -118 40 -118 62 -96C40 -86 -40 -86 -62 -96Z', rim) +
  circle(0, -122, 13, rim) +
  times(7, (index) => circle(-84 + index * 28, 22 + (index % 2) * 18, 6, rim, 'opacity=".8"'));

/**
 * Six twigs alternate between the lower edge (y 610) and the upper one (y 70), 190 apart and
 * starting at x -60. The first begins left of the card and the last, from 890, runs out past its
 * right edge, so the border shows no loose ends there.
 */
const twigs = (color: string, leaf: string): string =>
  times(6, (index) => {
    const stem = line('M0 0C60 -30 120 -36 190 -20', color, 4);
    // Each leaf path starts at its own origin, so the rotation swings it about the point where it
    // joins the stem. Even leaves turn up by 58 degrees and odd ones down by 42; the heights
    // repeat as -12, -18, -24 to follow the bend of the stem.
    const leaves = times(6, (at) =>
      group(
        `translate(${24 + at * 30} ${-12 - (at % 3) * 6}) rotate(${at % 2 ? 42 : -58})`,
        path('M0 0C14 -14 34 -12 44 0C34 12 14 14 0 0Z', leaf),
      ),
    );
    return group(`translate(${index * 190 - 60} ${index % 2 ? 70 : 610}) rotate(${index % 2 ? 8 : -6})`, stem + leaves);
  });

/**
 * The three `colors` go to `pot` in its own order: fill, shade, rim. The wren comes last because
 * it perches on the lid: its feet end at 176 + 66 * 0.92, about 237, in front of the knob centred
 * at 372 - 122 * 1.24, about 221. Move or scale one and the other has to follow.
 */
const teaScene = (back: string, twig: string, leaf: string, ...colors: readonly [string, string, string]): string =>
  background(back) +
  twigs(twig, leaf) +
  group('translate(704 372) scale(1.24)', pot(...colors)) +
  group('translate(712 176) scale(.92)', wren('#8A5A3B', '#5E3A26', '#E9CFA8'));

/**
 * One ink serves all three lines, so a new face only needs a colour that reads well on its own
 * background.
 */
const teaName = (ink: string): string =>
  text('Kettle', 62, 250, 112, 'EB Garamond', ink) +
  text('wren', 62, 346, 112, 'EB Garamond', ink, 'font-style="italic"') +
  text('tea house', 68, 398, 32, 'EB Garamond', ink, 'letter-spacing="3" opacity=".75"');

/**
 * Multiplying by 311 and 173 and wrapping at the card's size scatters the dots while giving the
 * same picture on each run. Index 4 lands at x 1244 % 1012 = 232 and y 692 % 638 = 54, with radius
 * 3. Radii cycle through 3, 5, 7 and 9.
 */
const winter = times(46, (index) =>
  circle((index * 311) % WIDTH, (index * 173) % HEIGHT, 3 + (index % 4) * 2, '#fff', 'opacity=".75"'),
);

/**
 * The extra faces are complete drawings with background and name, since draw.ts adds nothing to
 * them, and their keys become file names. In the winter face the dots lie over the pot but under
 * the lettering, which keeps the name readable.
 */
const kettlewren: BrandArt = {
  scene: teaScene('#DCE6D2', '#7C9473', '#A9BF9C', '#2F5D50', '#1E4238', '#F2C14E'),
  lettering: teaName('#234A3F'),
  logo: rect(0, 0, 100, 100, '#2F5D50') + group('translate(48 56) scale(.46)', wren('#F2E3C4', '#C79A63', '#FFF8E8')),
  faces: {
    'kettlewren-winter':
      teaScene('#27364A', '#4C6078', '#5D748E', '#B8433A', '#8C2C28', '#F4E3C8') + winter + teaName('#F4E3C8'),
    'kettlewren-rose': teaScene('#F3D3CF', '#C98E8B', '#DDAAA5', '#7B3F61', '#5C2A48', '#F6E7C9') + teaName('#5C2A48'),
  },
};

/** A fish that swims to the right. */
const fish = (body: string, fin: string): string =>
  path('M-52 0L-92 -30C-84 -10 -84 10 -92 30Z', fin) +
  path('M-62 0C-34 -40 34 -44 70 0C34 44 -34 40 -62 0Z', body) +
  path('M-4 -32C8 -58 36 -52 40 -30Z', fin) +
  path('M-12 -26C6 -10 6 10 -12 26', 'none', `stroke="${fin}" stroke-width="6" stroke-linecap="round"`) +
  circle(44, -8, 7, '#0A2A33') +
  circle(46, -10, 2.4, '#fff');

/**
 * Fish reach under the cream panel on the left, which belongs to the lettering and covers the
 * first 330 units; in the hero, drawn without it, that side is open water. The gradient `q1` is
 * defined inside the scene, so the scene can stand alone.
 */
const quillfin: BrandArt = {
  scene:
    gradient('q1', 70, '#0E5C63', '#083A45') +
    background('url(#q1)') +
    times(35, (index) => {
      const column = index % 7;
      const row = Math.floor(index / 7);
      // Odd rows move left by 75, half the column step, so the fish sit in staggered rows, and
      // each row slips 8 further. The last columns lie beyond the right edge and are clipped.
      const x = 420 + column * 150 - (row % 2) * 75 - row * 8;
      const y = 60 + row * 130;
      // Index 16 is column 2 of row 2, at x 420 + 300 - 16 = 704 and y 320, about half way down
      // the card. Its 172 degrees are the shoal's -8 plus 180, so it swims exactly against the
      // others. A change to the grid needs a new index here.
      const stray = index === 16;
      return stray
        ? group(`translate(${x} ${y}) rotate(172) scale(.86)`, fish('#FF7A3D', '#FFC24B'))
        : group(`translate(${x} ${y}) rotate(-8) scale(.74)`, fish('#3FA7A0', '#7FD1C4'));
    }),
  lettering:
    rect(0, 0, 330, HEIGHT, '#F5EBD8') +
    group(
      'translate(214 586) rotate(-90)',
      text('Quillfin', 0, 0, 150, 'Lobster Two', '#0B4A52', 'font-weight="700"') +
        text('raw bar', 6, 58, 38, 'Quicksand', '#FF7A3D', 'font-weight="700" letter-spacing="3"'),
    ),
  logo: rect(0, 0, 100, 100, '#0B4A52') + group('translate(52 50) scale(.5)', fish('#FF7A3D', '#FFC24B')),
};

/** A fox looking at you, made of six triangles. */
const fox = (): string =>
  path('M-100 -110L-46 -58L-100 -6Z', '#C94F1E') +
  path('M100 -110L46 -58L100 -6Z', '#C94F1E') +
  path('M-84 -82L-58 -54L-84 -28Z', '#2B1B17') +
  path('M84 -82L58 -54L84 -28Z', '#2B1B17') +
  path('M-100 -20L0 -66L100 -20L0 104Z', '#F2732B') +
  path('M-100 -20L-22 14L0 104Z', '#FFF3E0') +
  path('M100 -20L22 14L0 104Z', '#FFF3E0') +
  path('M-16 84L16 84L0 106Z', '#2B1B17') +
  path('M-52 2a11 11 0 0 1 22 8ZM52 2a11 11 0 0 0 -22 8Z', '#2B1B17');

/**
 * Each shape is centred near the origin so that it can be tilted in place. The inner disc of the
 * last one has the background colour of `sundryfox` and looks like a hole only on that ground.
 */
const GOODS: readonly ((color: string) => string)[] = [
  (color) => rect(-16, -34, 32, 68, color, 'rx="8"') + rect(-9, -48, 18, 16, color, 'rx="4"'),
  (color) => circle(0, 4, 30, color) + line('M0 -24Q4 -40 18 -42', color, 7),
  (color) => path('M-34 -20H34L26 34H-26Z', color) + line('M-20 -20C-20 -50 20 -50 20 -20', color, 7),
  (color) => circle(0, 0, 32, color) + circle(0, 0, 12, '#FFD166'),
];

const sundryfox: BrandArt = {
  scene:
    background('#FFD166') +
    times(28, (index) => {
      const [column, row] = [index % 7, Math.floor(index / 7)];
      const color = ['#F7B733', '#FFE29A', '#F2A541'][(index + row) % 3] ?? '#fff';
      // Stepping by 3 among four shapes shows all of them before one repeats: a first row begins
      // 0, 3, 2, 1. The row below starts with (7 * 3 + 1) % 4 = 2, so equal goods do not stand in
      // the same column of neighbouring rows.
      const good = GOODS[(index * 3 + row) % GOODS.length];
      const x = 70 + column * 150 + (row % 2) * 70;
      // The tilt stays between -20 and 19 degrees: index 3 gives 141 % 40 - 20 = 1. The fallback
      // is for the type checker, as the remainder is always a valid index.
      return group(`translate(${x} ${82 + row * 160}) rotate(${((index * 47) % 40) - 20})`, good?.(color) ?? '');
    }) +
    group('translate(760 330) scale(1.95)', fox()),
  lettering:
    text('sundry', 60, 306, 142, 'League Spartan', '#2B1B17', 'font-weight="800" letter-spacing="-7"') +
    text('fox', 60, 420, 142, 'League Spartan', '#D4501A', 'font-weight="800" letter-spacing="-7"') +
    text('always open', 66, 482, 36, 'League Spartan', '#2B1B17', 'font-weight="500"'),
  logo: rect(0, 0, 100, 100, '#FFD166') + group('translate(50 52) scale(.42)', fox()),
};

/** A leaf with deep cuts, as climbing plants have them. */
const monstera = (fill: string, vein: string): string =>
  path('M0 130C-70 110 -122 40 -106 -28C-92 -92 -40 -124 0 -92C40 -124 92 -92 106 -28C122 40 70 110 0 130Z', fill) +
  times(8, (index) => {
    // Indexes pair up into a left and a right cut at the same height: y is -52, -10, 32 and 74 for
    // the four pairs.
    const side = index % 2 ? 1 : -1;
    const y = -52 + Math.floor(index / 2) * 42;
    // The cuts are wedges painted over the leaf, not real gaps, so `vein` has to equal the colour
    // behind the leaf.
    return path(`M${side * 112} ${y - 20}L${side * 36} ${y + 14}L${side * 112} ${y + 1}Z`, vein);
  }) +
  line('M0 -88V168', fill, 9);

const verdelle: BrandArt = {
  scene:
    background('#F7D9CE') +
    times(11, (index) => {
      const fill = ['#2D6A4F', '#40916C', '#1B4332', '#74A57F'][index % 4] ?? '#2D6A4F';
      // Eleven steps of 33 degrees make 363, which closes the ring almost evenly. Radii of 400,
      // 446 and 492 take turns, so the wreath is uneven in depth.
      const [x, y] = polar(530, 320, 400 + (index % 3) * 46, index * 33 + 8);
      // Heights are squeezed to 0.72 around y 320 to fit the wide card: the first leaf moves from
      // 375.7 to 360.1. The rotation is the leaf's angle on the ring less 90, which points its
      // stalk outwards.
      return group(
        `translate(${x} ${round(320 + (y - 320) * 0.72)}) rotate(${index * 33 - 82}) scale(${1.12 + (index % 3) * 0.2})`,
        monstera(fill, '#F7D9CE'),
      );
    }),
  lettering:
    `<ellipse cx="506" cy="319" rx="292" ry="146" fill="#FFF6F0"/>` +
    text('Verdelle', 506, 346, 122, 'Lobster Two', '#1B4332', 'text-anchor="middle" font-weight="700"') +
    text(
      'LIVING ROOMS, LITERALLY',
      506,
      398,
      21,
      'League Spartan',
      '#B5654A',
      'text-anchor="middle" letter-spacing="3"',
    ),
  logo: rect(0, 0, 100, 100, '#F7D9CE') + group('translate(50 44) scale(.34)', monstera('#1B4332', '#F7D9CE')),
};

export const TABLE_ART = { kettlewren, quillfin, sundryfox, verdelle };
