/**
 * The pictures of the invented brands. Each has a scene that fills a card, lettering that
 * goes over it, and a mark on a square of 100 by 100 for its logo.
 */
import { CANVAS, HOLE, LEAN, LEFT_PIECE, rightPiece } from '../../../../src/shared/ui/logo/logoShape';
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
import { TABLE_ART } from './table';
import { TRIP_ART } from './trips';
import { WARDROBE_ART } from './wardrobe';

/** A cup of coffee from above, with a leaf poured into the foam. */
function cup(x: number, y: number, radius: number): string {
  const unit = radius / 100;
  const fold = (index: number): string => {
    const width = 54 - index * 7;
    const top = 30 - index * 17;
    return line(
      `M${-width} ${top - 14}Q${-width * 0.5} ${top + 16} 0 ${top + 22}Q${width * 0.5} ${top + 16} ${width} ${top - 14}`,
      '#F8E8CF',
      9.5,
    );
  };
  const heart = path(
    'M0 -34C-8 -58 -34 -54 -30 -36C-27 -24 -10 -16 0 -4C10 -16 27 -24 30 -36C34 -54 8 -58 0 -34Z',
    '#F8E8CF',
  );
  const leaf = times(4, fold) + heart + line('M0 -10V66', '#B8743F', 3);
  return (
    circle(x + radius * 0.08, y + radius * 0.12, radius * 1.16, '#000', 'opacity=".22"') +
    circle(x, y, radius * 1.14, '#FBF4E8') +
    circle(x, y, radius, '#8A4F2A') +
    circle(x, y, radius * 0.93, '#B8743F') +
    group(`translate(${x} ${y}) rotate(-24) scale(${unit * 1.05})`, leaf)
  );
}

const morrowbean: BrandArt = {
  scene:
    gradient('m1', 20, '#2A1712', '#4A281B') +
    background('url(#m1)') +
    times(9, (index) =>
      circle(742, 330, 300 + index * 62, 'none', `stroke="#D08A4E" stroke-width="2" opacity="${0.34 - index * 0.035}"`),
    ) +
    cup(742, 330, 196),
  lettering:
    text('morrowbean', 64, 118, 74, 'Quicksand', '#FBEBD3', 'font-weight="700" letter-spacing="-2"') +
    text('COFFEE ROASTERS', 68, 160, 21, 'Quicksand', '#D9A066', 'font-weight="700" letter-spacing="7"'),
  logo: rect(0, 0, 100, 100, '#3A2018') + cup(50, 50, 28),
};

/** Rows of scallops, each a fan of three shells. */
const scallops = (size: number, colors: readonly string[]): string =>
  times(Math.ceil(HEIGHT / (size / 2)) + 2, (reversed) => {
    const row = Math.ceil(HEIGHT / (size / 2)) + 1 - reversed;
    return times(Math.ceil(WIDTH / size) + 2, (column) => {
      const x = column * size - (row % 2 ? size / 2 : 0);
      const y = row * (size / 2) - size / 4;
      const color = colors[(row + column * 2) % colors.length] ?? '#fff';
      return (
        circle(x, y, size / 2, color) + circle(x, y, size / 3, '#fff', 'opacity=".28"') + circle(x, y, size / 6, color)
      );
    });
  });

const ostrella: BrandArt = {
  scene: background('#F6C6BE') + scallops(112, ['#F8D3CB', '#F3B7AE', '#F9DFD2', '#EFA59F']),
  lettering:
    circle(506, 319, 176, '#6D1B38') +
    circle(506, 319, 162, 'none', 'stroke="#F8D3CB" stroke-width="3"') +
    text('Ostrella', 506, 332, 92, 'Lobster Two', '#FCEDE4', 'text-anchor="middle" font-weight="700"') +
    text('PÂTISSERIE', 506, 380, 20, 'League Spartan', '#F3B7AE', 'text-anchor="middle" letter-spacing="8"'),
  logo:
    rect(0, 0, 100, 100, '#6D1B38') +
    text('O', 50, 74, 74, 'Lobster Two', '#FCEDE4', 'text-anchor="middle" font-weight="700"'),
};

const FENN = {
  forest: '#0B5A3C',
  leaf: '#8CC63F',
  cream: '#F7EFD9',
  carrot: '#F28C28',
  berry: '#D7263D',
  sun: '#FFD23F',
};

/** Fruit and vegetables made of quarter circles, one a tile. */
const produce: readonly ((size: number) => string)[] = [
  (s) => rect(0, 0, s, s, FENN.leaf) + path(`M0 ${s}A${s} ${s} 0 0 1 ${s} 0A${s} ${s} 0 0 1 0 ${s}Z`, FENN.forest),
  (s) =>
    rect(0, 0, s, s, FENN.cream) +
    circle(s / 2, s / 2, s * 0.38, FENN.carrot) +
    circle(s / 2, s / 2, s * 0.3, FENN.sun) +
    times(8, (i) => line(`M${s / 2} ${s / 2}L${polar(s / 2, s / 2, s * 0.29, i * 45).join(' ')}`, FENN.cream, 5)),
  (s) =>
    rect(0, 0, s, s, FENN.berry) +
    path(`M0 0H${s}A${s} ${s} 0 0 1 0 ${s}Z`, FENN.cream) +
    times(3, (i) => circle(s * (0.24 + i * 0.2), s * (0.24 + (i % 2) * 0.2), 6, FENN.berry)),
  (s) => rect(0, 0, s, s, FENN.sun) + path(`M${s} 0V${s}H0A${s} ${s} 0 0 1 ${s} 0Z`, FENN.carrot),
  (s) =>
    rect(0, 0, s, s, FENN.forest) +
    times(4, (i) =>
      path(
        `M${s / 2} ${s * 0.95 - i * s * 0.2}c${s * 0.1} ${-s * 0.18} ${s * 0.3} ${-s * 0.2} ${s * 0.4} ${-s * 0.2}c0 ${s * 0.14} ${-s * 0.2} ${s * 0.24} ${-s * 0.4} ${s * 0.2}c${-s * 0.2} ${s * 0.04} ${-s * 0.4} ${-s * 0.06} ${-s * 0.4} ${-s * 0.2}c${s * 0.1} 0 ${s * 0.3} ${s * 0.02} ${s * 0.4} ${s * 0.2}Z`,
        FENN.leaf,
      ),
    ),
  (s) =>
    rect(0, 0, s, s, FENN.cream) +
    circle(s * 0.36, s * 0.62, s * 0.24, FENN.berry) +
    circle(s * 0.7, s * 0.7, s * 0.2, FENN.berry) +
    line(
      `M${s * 0.36} ${s * 0.4}Q${s * 0.4} ${s * 0.2} ${s * 0.62} ${s * 0.12}Q${s * 0.66} ${s * 0.3} ${s * 0.7} ${s * 0.5}`,
      FENN.forest,
      8,
    ),
];

const fennmark: BrandArt = {
  scene:
    background(FENN.forest) +
    times(16, (index) => {
      const size = HEIGHT / 4;
      const tile = produce[(index * 5 + Math.floor(index / 4) * 2) % produce.length];
      return group(
        `translate(${round(WIDTH - size * 4 + (index % 4) * size)} ${round(Math.floor(index / 4) * size)})`,
        tile?.(size + 1) ?? '',
      );
    }),
  lettering: group(
    'translate(56 566) rotate(-90)',
    text('fennmark', 0, 108, 128, 'League Spartan', FENN.cream, 'font-weight="700" letter-spacing="-5"') +
      text('good food, near', 4, 178, 36, 'League Spartan', FENN.leaf, 'font-weight="500"'),
  ),
  logo: produce[0]?.(100) ?? '',
};

/** Hills of water, each a little nearer and lighter. */
const waves = (colors: readonly string[], top: number, step: number): string =>
  colors
    .map((color, index) => {
      const y = top + index * step;
      const shift = index * 95;
      const crest = times(7, (wave) => `q126 ${wave % 2 ? 64 : -64} 253 0`);
      return path(`M${-shift - 30} ${y}${crest}V${HEIGHT}H${-shift - 30}Z`, color);
    })
    .join('');

const tidewick: BrandArt = {
  scene:
    gradient('t1', 90, '#F9D9B0', '#F2A58C', '#C96F7B') +
    background('url(#t1)') +
    circle(720, 258, 104, '#FFF3DA') +
    times(4, (index) => rect(600, 268 + index * 24, 240, 5 + index * 3, '#E79C87')) +
    waves(['#5B6C92', '#3F5680', '#2A426D', '#1A2F56', '#0E1F40'], 330, 62),
  lettering: text('TIDEWICK', 62, 112, 66, 'Jura', '#1A2F56', 'font-weight="600" letter-spacing="14"'),
  logo:
    rect(0, 0, 100, 100, '#0E1F40') +
    circle(50, 46, 22, '#F9D9B0') +
    path('M0 58q25 -16 50 0t50 0V100H0Z', '#2A426D') +
    path('M0 74q25 14 50 0t50 0V100H0Z', '#5B6C92'),
};

/** Light from a projector, fanning out of one lens. */
const beams = (x: number, y: number, length: number): string =>
  times(7, (index) => {
    const colors = ['#FF2E63', '#FF5C4D', '#FF8A3D', '#FFB52E', '#FF7A59', '#E0379B', '#8E3DFF'];
    const from = polar(x, y, length, 152 + index * 9);
    const to = polar(x, y, length, 159.5 + index * 9);
    return path(`M${x} ${y}L${from.join(' ')}L${to.join(' ')}Z`, colors[index] ?? '#fff', 'opacity=".92"');
  });

const cinevane: BrandArt = {
  scene:
    background('#0D0B14') +
    beams(868, 330, 1200) +
    glow('c1', '#FFE9C7') +
    circle(868, 330, 190, 'url(#c1)', 'opacity=".85"') +
    circle(868, 330, 84, '#17131F') +
    circle(868, 330, 62, '#FFF1D6') +
    circle(868, 330, 34, '#FFB52E'),
  lettering: text('CINEVANE', 58, 588, 176, 'Bebas Neue', '#FFF1D6', 'font-weight="700" letter-spacing="3"'),
  logo:
    rect(0, 0, 100, 100, '#0D0B14') +
    beams(78, 50, 120) +
    circle(78, 50, 15, '#17131F') +
    circle(78, 50, 10, '#FFF1D6'),
};

const SPINES = [
  '#1F3A5F',
  '#C8553D',
  '#E9B44C',
  '#2F6F6D',
  '#7D3C58',
  '#F0E2C8',
  '#33402F',
  '#D98E73',
  '#4B5D8C',
  '#A63D40',
];

/** A shelf of book backs of uneven height, one of them leaning. */
const shelf = (x: number, bottom: number, count: number, unit: number): string =>
  times(count, (index) => {
    const height = unit * (6.2 + ((index * 7) % 5) * 0.55);
    const color = SPINES[(index * 3) % SPINES.length] ?? '#333';
    const left = x + index * (unit + 5);
    const top = bottom - height;
    const band = index % 3 === 0 ? 0.18 : 0.72;
    const ink = color === '#F0E2C8' ? '#7D3C58' : '#F6EEDC';
    const book =
      rect(left, top, unit, height, color, 'rx="5"') +
      rect(left, top + height * band, unit, 5, ink, 'opacity=".8"') +
      rect(left, top + height * band + 12, unit, 5, ink, 'opacity=".8"') +
      circle(left + unit / 2, top + height * (0.9 - band * 0.4), unit * 0.16, ink, 'opacity=".85"');
    return index === count - 2
      ? group(`rotate(7 ${left} ${bottom}) translate(8 0)`, book)
      : index === count - 1
        ? ''
        : book;
  });

const pagewright: BrandArt = {
  scene:
    background('#F5EFE2') +
    rect(0, 560, WIDTH, 78, '#D9C6A3') +
    rect(0, 560, WIDTH, 8, '#C2A97D') +
    shelf(396, 560, 10, 57),
  lettering:
    text('Page', 60, 168, 116, 'EB Garamond', '#1F3A5F') +
    text('wright', 60, 268, 116, 'EB Garamond', '#C8553D', 'font-style="italic"') +
    text('booksellers', 66, 322, 34, 'EB Garamond', '#7A6A4F', 'letter-spacing="2"'),
  logo:
    rect(0, 0, 100, 100, '#1F3A5F') +
    path('M50 30C40 22 26 22 18 26V74C26 70 40 70 50 78Z', '#F5EFE2') +
    path('M50 30C60 22 74 22 82 26V74C74 70 60 70 50 78Z', '#E9B44C'),
};

/** Overlapping petals around one heart. */
const flower = (x: number, y: number, length: number, colors: readonly string[]): string =>
  times(12, (index) => {
    const petal = `M0 0C${length * 0.42} ${-length * 0.3} ${length * 0.4} ${-length * 0.86} 0 ${-length}C${-length * 0.4} ${-length * 0.86} ${-length * 0.42} ${-length * 0.3} 0 0Z`;
    return group(
      `translate(${x} ${y}) rotate(${index * 30})`,
      path(petal, colors[index % colors.length] ?? '#fff', 'opacity=".42"'),
    );
  }) + circle(x, y, length * 0.07, '#FFF8EF');

const solvara: BrandArt = {
  scene:
    gradient('s1', 35, '#FDE7DA', '#F6CFD6', '#CFC3EA') +
    background('url(#s1)') +
    flower(756, 330, 330, ['#F28FA4', '#F7B58B', '#B69AE0']) +
    flower(756, 330, 190, ['#FFF1E6', '#F7C6CF']),
  lettering:
    text('SOLVARA', 64, 330, 72, 'EB Garamond', '#5E3A5C', 'letter-spacing="12"') +
    text('skin &amp; light', 68, 376, 30, 'EB Garamond', '#8A5F85', 'font-style="italic"'),
  logo:
    gradient('s2', 35, '#FDE7DA', '#CFC3EA') +
    rect(0, 0, 100, 100, 'url(#s2)') +
    flower(50, 50, 42, ['#F28FA4', '#F7B58B', '#B69AE0']),
};

const stripes = (x: number, height: number, unit: number): string =>
  times(6, (index) => {
    const left = x + index * unit * 1.42;
    const width = unit * (1 - index * 0.13);
    const lean = height * 0.42;
    return path(
      `M${round(left + lean)} 0h${round(width)}L${round(left + width)} ${height}h${round(-width)}Z`,
      '#D4FF3A',
      `opacity="${1 - index * 0.15}"`,
    );
  });

const strideon: BrandArt = {
  scene: gradient('d1', 0, '#14161A', '#23272E') + background('url(#d1)') + stripes(520, HEIGHT, 92),
  lettering:
    text(
      'STRIDEON',
      56,
      556,
      114,
      'League Spartan',
      '#FFFFFF',
      'font-weight="900" letter-spacing="-6" transform="skewX(-12) translate(118 0)"',
    ) + text('MEMBER', 62, 96, 30, 'League Spartan', '#D4FF3A', 'font-weight="600" letter-spacing="8"'),
  logo: rect(0, 0, 100, 100, '#14161A') + group('translate(-16 12)', stripes(10, 76, 18)),
};

const stars = (count: number): string =>
  times(count, (index) =>
    circle(
      (index * 397) % WIDTH,
      (index * 211) % 470,
      1.2 + (index % 4) * 0.7,
      '#fff',
      `opacity="${0.35 + (index % 5) * 0.13}"`,
    ),
  );

/** An aeroplane seen from below, nose to the right. */
const plane = (fill: string): string =>
  path(
    'M60 0C60 -5 48 -8 36 -8H14L-10 -46H-22L-8 -8H-34L-46 -22H-54L-47 0L-54 22H-46L-34 8H-8L-22 46H-10L14 8H36C48 8 60 5 60 0Z',
    fill,
  );

const aerolune: BrandArt = {
  scene:
    gradient('a1', 75, '#0A1033', '#1B2A6B', '#5A4FA3', '#E08E8A') +
    background('url(#a1)') +
    stars(70) +
    circle(770, 250, 158, '#FBF3DF') +
    circle(716, 216, 34, '#EADFC2') +
    circle(824, 300, 22, '#EADFC2') +
    circle(790, 178, 15, '#EADFC2') +
    line('M-20 600C240 560 520 470 640 300', '#FFFFFF', 4, 'stroke-dasharray="2 16" opacity=".8"') +
    group('translate(668 262) rotate(-56) scale(1.05)', plane('#12194A')),
  lettering:
    text('aerolune', 60, 122, 78, 'Comfortaa', '#FFFFFF', 'font-weight="700"') +
    text('SILVER WING', 64, 168, 22, 'Jura', '#C9D2FF', 'font-weight="600" letter-spacing="8"'),
  logo:
    rect(0, 0, 100, 100, '#1B2A6B') +
    circle(50, 50, 32, '#FBF3DF') +
    group('translate(50 50) rotate(-45) scale(.5)', plane('#1B2A6B')),
};

const cat = (color: string, inner: string): string =>
  path('M-44 -18L-40 -62L-10 -44H10L40 -62L44 -18C52 22 28 46 0 46S-52 22 -44 -18Z', color) +
  path('M-36 -46L-34 -30L-20 -40ZM36 -46L34 -30L20 -40Z', inner) +
  circle(-17, -4, 5, '#2B2118') +
  circle(17, -4, 5, '#2B2118') +
  path('M-6 10H6L0 17Z', inner) +
  line('M0 17Q-2 26 -11 25M0 17Q2 26 11 25', '#2B2118', 3);

const dog = (color: string, inner: string): string =>
  path('M-34 -40C-20 -54 20 -54 34 -40C42 -10 40 46 0 46S-42 -10 -34 -40Z', color) +
  path('M-32 -42C-60 -44 -64 -2 -50 18C-40 16 -34 -4 -30 -24ZM32 -42C60 -44 64 -2 50 18C40 16 34 -4 30 -24Z', inner) +
  circle(-15, -10, 5, '#2B2118') +
  circle(15, -10, 5, '#2B2118') +
  path('M-11 8C-11 2 11 2 11 8C11 15 4 19 0 19S-11 15 -11 8Z', '#2B2118') +
  line('M0 19V26M-10 27Q0 36 10 27', '#2B2118', 3);

const bramblepaw: BrandArt = {
  scene:
    background('#F4B942') +
    times(24, (index) => {
      const column = index % 6;
      const row = Math.floor(index / 6);
      const x = 96 + column * 178 - (row % 2) * 89;
      const y = 92 + row * 156;
      const coats = ['#FFF6E3', '#3E5C76', '#E4572E', '#8C5E3C'];
      const coat = coats[(index * 3 + row) % coats.length] ?? '#fff';
      const inner = coat === '#FFF6E3' ? '#E9A6A0' : '#F7D9A8';
      return group(
        `translate(${x} ${y}) rotate(${((index * 37) % 24) - 12}) scale(1.12)`,
        index % 2 ? dog(coat, inner) : cat(coat, inner),
      );
    }),
  lettering:
    rect(200, 236, 612, 166, '#2B3A4A', 'rx="83"') +
    text('Bramblepaw', 506, 342, 86, 'Leckerli One', '#FFF6E3', 'text-anchor="middle"'),
  logo: rect(0, 0, 100, 100, '#F4B942') + group('translate(50 54) scale(.78)', cat('#FFF6E3', '#E4572E')),
};

/** The sea-wave pattern of Japanese cloth. */
const seigaiha = (size: number, dark: string, light: string): string =>
  times(Math.ceil(HEIGHT / (size / 2)) + 3, (row) =>
    times(Math.ceil(WIDTH / size) / 1 + 2, (column) => {
      const x = column * size * 2 - (row % 2 ? size : 0);
      const y = row * (size / 2);
      return times(4, (ring) => circle(x, y, size * (1 - ring * 0.25), ring % 2 ? light : dark));
    }),
  );

/** A bowl of noodle soup from above. */
function ramen(x: number, y: number, radius: number): string {
  const egg = (left: number, top: number, turn: number) =>
    group(
      `translate(${left} ${top}) rotate(${turn})`,
      `<ellipse rx="25" ry="19" fill="#FFFDF6"/>${circle(3, 0, 11.5, '#F59B23')}`,
    );
  const noodle = (index: number) => {
    const top = index * 7 - 8;
    return line(
      `M-100 ${top + 12}Q-62 ${top - 12} -30 ${top}T36 ${top + 4}T100 ${top - 6}`,
      index % 2 ? '#FBE3A6' : '#F5CE78',
      4.6,
    );
  };
  const soup =
    circle(0, 0, 95, '#E9A24A') +
    times(14, noodle) +
    rect(30, -98, 40, 62, '#21372B', 'rx="3" transform="rotate(16)"') +
    egg(-38, -34, -24) +
    egg(8, -50, 16) +
    circle(56, 4, 20, '#FFF') +
    line('M48 6A9 9 0 1 1 60 12', '#EF6A8B', 3.4) +
    times(13, (index) => circle(...polar(-14, 14, 18 + (index % 4) * 13, index * 61), 2.6, '#5DA244'));
  return group(
    `translate(${x} ${y}) scale(${radius / 100})`,
    '<clipPath id="soup"><circle r="95"/></clipPath>' +
      circle(5, 8, 118, '#000', 'opacity=".25"') +
      circle(0, 0, 116, '#17233B') +
      circle(0, 0, 108, '#FFF9EC') +
      circle(0, 0, 100, '#D9812B') +
      group('', soup, 'clip-path="url(#soup)"'),
  );
}

const umaroku: BrandArt = {
  scene: background('#C5281C') + seigaiha(74, '#C5281C', '#B01F16') + ramen(734, 322, 214),
  lettering:
    text('うま六', 60, 204, 138, 'Reggae One', '#FFF4DF') +
    text('UMAROKU', 66, 268, 44, 'Reggae One', '#FFC857', 'letter-spacing="5"') +
    text('ramen bar', 68, 312, 28, 'Quicksand', '#FFD9C2', 'font-weight="700" letter-spacing="3"'),
  logo: rect(0, 0, 100, 100, '#C5281C') + ramen(50, 50, 34),
};

/** A block seen from a corner: top, left and right side. */
const block = (x: number, y: number, size: number, [top, left, right]: readonly [string, string, string]): string => {
  const half = size / 2;
  return (
    path(`M${x} ${y}l${size} ${half}l${-size} ${half}l${-size} ${-half}Z`, top) +
    path(`M${x - size} ${y + half}l${size} ${half}v${size}l${-size} ${-half}Z`, left) +
    path(`M${x + size} ${y + half}l${-size} ${half}v${size}l${size} ${-half}Z`, right)
  );
};

const BLOCKS: readonly (readonly [string, string, string])[] = [
  ['#FF9BD2', '#F0559F', '#C72F7C'],
  ['#8BF0E1', '#2CC9B4', '#159183'],
  ['#FFE27A', '#FFC12E', '#DB9410'],
  ['#B9A6FF', '#8464F2', '#5B3CC9'],
];

const skyline = (size: number, left: number, top: number): string =>
  times(7, (row) =>
    times(9, (column) => {
      const height = ((row * 5 + column * 3) % 4) * size * 0.5;
      const x = left + (column - row) * size;
      const y = top + ((column + row) * size) / 2 - height;
      return block(
        round(x),
        round(y),
        size,
        BLOCKS[(row * 2 + column * 3) % BLOCKS.length] ?? ['#fff', '#ddd', '#bbb'],
      );
    }),
  );

const pixelyard: BrandArt = {
  scene: gradient('p1', 30, '#2A145E', '#5B2AA8') + background('url(#p1)') + skyline(60, 724, 150),
  lettering:
    text('pixelyard', 56, 128, 84, 'Play', '#FFFFFF', 'font-weight="700" letter-spacing="-2"') +
    text('GIFT CARD', 60, 176, 26, 'Play', '#FFE27A', 'font-weight="700" letter-spacing="8"'),
  logo: rect(0, 0, 100, 100, '#3B1C80') + block(50, 16, 32, BLOCKS[2] ?? ['', '', '']),
};

/** The product's own sign, with the middle of its heart at a point. */
const heart = (x: number, y: number, side: number): string =>
  group(
    `translate(${x} ${y}) scale(${side / CANVAS}) translate(${-CANVAS / 2} ${-CANVAS / 2 - 22})`,
    group(LEAN, path(LEFT_PIECE, '#FFD166') + path(rightPiece(HOLE.radius), '#FFB300', 'fill-rule="evenodd"')),
  );

const orvik: BrandArt = {
  scene:
    gradient('o1', 40, '#17130C', '#2B2313', '#54401A') +
    background('url(#o1)') +
    glow('o2', '#FFB300') +
    circle(760, 330, 420, 'url(#o2)', 'opacity=".22"') +
    heart(760, 330, 560),
  lettering: text('orvik', 62, 122, 92, 'Comfortaa', '#FFFFFF', 'font-weight="700"'),
  logo: rect(0, 0, 100, 100, '#211B10') + heart(50, 50, 92),
};

const plain = (id: string, ...colors: string[]): BrandArt => ({
  scene:
    gradient(id, 35, ...colors) +
    background(`url(#${id})`) +
    path('M0 420C260 300 420 620 1012 330V638H0Z', '#fff', 'opacity=".1"') +
    path('M0 520C300 430 560 680 1012 470V638H0Z', '#fff', 'opacity=".1"'),
  lettering: '',
  logo: gradient(`${id}l`, 35, ...colors) + rect(0, 0, 100, 100, `url(#${id}l)`),
});

export const ART = {
  morrowbean,
  ostrella,
  fennmark,
  tidewick,
  cinevane,
  pagewright,
  solvara,
  strideon,
  aerolune,
  bramblepaw,
  umaroku,
  pixelyard,
  ...TABLE_ART,
  ...WARDROBE_ART,
  ...TRIP_ART,
  orvik,
  'custom-1': plain('k1', '#3B82C4', '#274690'),
  'custom-2': plain('k2', '#F2A65A', '#C8553D'),
  'custom-3': plain('k3', '#4FB286', '#1F6F54'),
  'custom-4': plain('k4', '#8D7BC9', '#4B3B7C'),
} satisfies Record<string, BrandArt>;
