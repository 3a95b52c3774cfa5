/** Pictures of places to go to, and of ways to get there. */
import {
  type BrandArt,
  background,
  circle,
  glow,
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

/**
 * Builds the SVG pieces for three travel brands: a hall of lanterns, a bicycle and a pool seen
 * from above. Small functions draw one motif each, with colours passed in, and the scenes join
 * them back to front, so a later piece covers an earlier one. All of it is plain text put together
 * when the module loads, with no state that changes afterwards. A lantern paints its halo with the
 * id `l2`, so any drawing that holds one must define that glow itself.
 */
const lantern = (color: string, length: number): string =>
  line(`M0 ${-length}V-44`, '#F6D9A8', 3) +
  circle(0, 6, 92, 'url(#l2)', 'opacity=".9"') +
  rect(-17, -46, 34, 9, '#F6D9A8', 'rx="3"') +
  path('M-20 -38C-52 -26 -52 38 -20 50H20C52 38 52 -26 20 -38Z', color) +
  times(3, (index) =>
    path(
      `M${-12 + index * 12} -37C${-30 + index * 30} -18 ${-30 + index * 30} 30 ${-12 + index * 12} 49`,
      'none',
      'stroke="#fff" stroke-width="2" opacity=".4"',
    ),
  ) +
  rect(-17, 48, 34, 8, '#F6D9A8', 'rx="3"') +
  line('M0 56V78', '#F6D9A8', 4);

/** One arch behind the other, each a little lighter. */
const arches = (x: number, bottom: number, width: number, colors: readonly string[]): string =>
  colors
    .map((color, index) => {
      const half = (width / 2) * (1 - index * 0.2);
      // `top` is where the straight sides end; the half circle rises above it by `half`. With x
      // 650, bottom 638 and width 330 the outer arch has half 165 and top 225.5, so its crown is
      // at 60.5.
      const top = bottom - width * (1.25 - index * 0.2);
      return path(
        `M${round(x - half)} ${bottom}V${round(top)}A${round(half)} ${round(half)} 0 0 1 ${round(x + half)} ${round(top)}V${bottom}Z`,
        color,
      );
    })
    .join('');

/**
 * Ordered from the outermost arch to the innermost. Five is the limit: each step takes a fifth off
 * the width, so a sixth arch would have none.
 */
const NIGHT_ARCHES = ['#3A2352', '#5A2F62', '#8A3F63', '#C65F57', '#F2A154'];

/**
 * Every cord leaves the card at the top, since y less 200 times the scale is negative: 176 - 200 =
 * -24 for the first lantern. Hanging one lower needs a longer cord.
 */
const lanternScene =
  gradient('l1', 90, '#150F2B', '#2B1A47') +
  glow('l2', '#FFC45E') +
  background('url(#l1)') +
  arches(650, HEIGHT, 330, NIGHT_ARCHES) +
  arches(962, HEIGHT, 260, NIGHT_ARCHES) +
  arches(392, HEIGHT, 220, NIGHT_ARCHES) +
  group('translate(530 176)', lantern('#F26B4E', 200)) +
  group('translate(652 120) scale(.8)', lantern('#FFC45E', 200)) +
  group('translate(792 196) scale(1.1)', lantern('#E9476A', 200)) +
  group('translate(920 116) scale(.74)', lantern('#FF9A4D', 200));

const lanternName = (level: string): string =>
  text('LANTERN', 56, 108, 68, 'EB Garamond', '#FBE6C4', 'letter-spacing="6"') +
  text('HALL', 56, 176, 68, 'EB Garamond', '#FBE6C4', 'letter-spacing="6"') +
  text(level, 60, 586, 34, 'EB Garamond', '#FFC45E', 'font-style="italic"');

/**
 * The patron face lays a dark veil over the scene but below the name, which keeps its full
 * brightness. The logo defines `l2` again because it is rendered as a picture of its own.
 */
const lanternhall: BrandArt = {
  scene: lanternScene,
  lettering: lanternName('Friend'),
  logo:
    glow('l2', '#FFC45E') +
    rect(0, 0, 100, 100, '#2B1A47') +
    group('translate(50 48) scale(.78)', lantern('#F26B4E', 60)),
  faces: {
    'lanternhall-patron': lanternScene + rect(0, 0, WIDTH, HEIGHT, '#0B0A18', 'opacity=".35"') + lanternName('Patron'),
  },
};

const SPOKES = 14;

const wheel = (x: number, y: number, radius: number, color: string): string =>
  times(SPOKES, (index) => {
    // The inner end is turned 40 degrees ahead of the outer one, so the spokes leave the hub at a
    // slant. It starts at 0.1 of the radius, hidden under the hub disc of 0.13.
    const from = polar(x, y, radius * 0.1, (index * 360) / SPOKES + 40);
    // The rim's stroke is a tenth of the radius wide and centred on it, so 0.95 is its inner edge,
    // where the spoke ends.
    const to = polar(x, y, radius * 0.95, (index * 360) / SPOKES);
    return line(`M${from.join(' ')}L${to.join(' ')}`, color, radius * 0.012, 'opacity=".75"');
  }) +
  circle(x, y, radius, 'none', `stroke="${color}" stroke-width="${round(radius * 0.1)}"`) +
  circle(x, y, radius * 0.13, color);

/**
 * The frame's path repeats the wheel centres, 430 398 and 830 398, and the crank at 604 398, so
 * these must be moved together.
 */
const pedalisk: BrandArt = {
  scene:
    background('#F4F1E8') +
    path('M0 638L1012 190V638Z', '#2F6FED') +
    path('M0 638L1012 360V638Z', '#1E4FC2') +
    wheel(430, 398, 168, '#161A23') +
    wheel(830, 398, 168, '#161A23') +
    line('M430 398L552 206H762L604 398H430M604 398L540 176M762 206L830 398M762 206L746 148', '#FF5A36', 22) +
    line('M498 172H582', '#161A23', 24) +
    line('M746 148H808C838 148 838 190 808 190', '#161A23', 15) +
    circle(604, 398, 36, '#161A23') +
    circle(604, 398, 17, '#F4F1E8'),
  lettering:
    text('pedalisk', 56, 122, 88, 'Play', '#161A23', 'font-weight="700" letter-spacing="-3"') +
    text('every bike is yours', 62, 168, 30, 'Play', '#2F6FED', 'font-weight="700"'),
  logo: rect(0, 0, 100, 100, '#2F6FED') + wheel(50, 50, 34, '#F4F1E8') + circle(50, 50, 9, '#FF5A36'),
};

/**
 * The mask in `driftline` writes 1400 and 560 out as literals, so a new tag size has to be changed
 * there as well.
 */
const TAG_WIDTH = 1400;
const TAG_HEIGHT = 560;

/**
 * The middle disc has the colour of the pool and of the logo's ground, which makes it look like a
 * hole; on another ground it would show.
 */
const ring = (x: number, y: number, radius: number, colors: readonly [string, string]): string =>
  circle(x + 8, y + 14, radius, '#0B5F7A', 'opacity=".35"') +
  times(8, (index) => {
    const [from, to] = [polar(x, y, radius, index * 45), polar(x, y, radius, index * 45 + 45)];
    return path(`M${x} ${y}L${from.join(' ')}A${radius} ${radius} 0 0 1 ${to.join(' ')}Z`, colors[index % 2 ? 1 : 0]);
  }) +
  circle(x, y, radius * 0.46, '#2BB3C8');

const parasol = (x: number, y: number, radius: number, color: string): string =>
  circle(x + 12, y + 18, radius, '#000', 'opacity=".16"') +
  times(8, (index) => {
    // Straight edges between the points give an octagon where `ring` uses arcs, and the 12 degrees
    // keep it from sitting square to the card.
    const [from, to] = [polar(x, y, radius, index * 45 + 12), polar(x, y, radius, index * 45 + 57)];
    return path(`M${x} ${y}L${from.join(' ')}L${to.join(' ')}Z`, index % 2 ? '#FFF8EC' : color);
  }) +
  circle(x, y, radius * 0.1, '#8A5A3B');

/**
 * Fixed multipliers spread the waves the same way on each run, with all starting points inside the
 * pool: index 4 begins at x 440 + 232 = 672 and y 90 + 196 = 286.
 */
const ripples = times(16, (index) => {
  const [x, y] = [440 + ((index * 263) % 820), 90 + ((index * 149) % 400)];
  return line(`M${x} ${y}q16 -14 32 0t32 0`, '#BDF0F2', 5, 'opacity=".7"');
});

/** A pool from above, as a luggage tag with a hole for its string. */
const driftline: BrandArt = {
  size: [TAG_WIDTH, TAG_HEIGHT],
  scene:
    '<mask id="w1"><rect width="1400" height="560" rx="70" fill="#fff"/><circle cx="92" cy="280" r="34" fill="#000"/></mask>' +
    group(
      '',
      rect(0, 0, TAG_WIDTH, TAG_HEIGHT, '#F3D9B1') +
        rect(400, 46, 930, 468, '#FFF8EC', 'rx="96"') +
        rect(424, 70, 882, 420, '#2BB3C8', 'rx="76"') +
        ripples +
        ring(640, 190, 62, ['#FF6B5E', '#FFF8EC']) +
        ring(1010, 356, 74, ['#FFC93C', '#FFF8EC']) +
        ring(1190, 170, 50, ['#E95D9C', '#FFF8EC']) +
        parasol(1330, 500, 110, '#E4572E') +
        parasol(410, 60, 84, '#1E6F8A'),
      'mask="url(#w1)"',
    ),
  lettering: text(
    'driftline',
    164,
    288,
    78,
    'Comfortaa',
    '#0E4A5C',
    'font-weight="700" letter-spacing="-3" transform="rotate(-90 164 288) translate(-196 56)"',
  ),
  logo: rect(0, 0, 100, 100, '#2BB3C8') + ring(50, 50, 34, ['#FF6B5E', '#FFF8EC']),
};

export const TRIP_ART = { lanternhall, pedalisk, driftline };
