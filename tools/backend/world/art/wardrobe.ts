/** Pictures of what people wear, and of the records that they play while dressing. */
import {
  type BrandArt,
  background,
  circle,
  gradient,
  group,
  line,
  path,
  polar,
  rect,
  round,
  text,
  times,
  WIDTH,
} from './shapes';

/** A cut stone from above: rings of facets, each with a light of its own. */
const gem = (radius: number, lights: readonly string[]): string => {
  const corner = (ring: number, index: number) =>
    polar(0, 0, radius * ring, index * 45 + (ring < 0.7 ? 22.5 : 0)).join(' ');
  const light = (index: number) => lights[index % lights.length] ?? '#fff';
  return (
    times(8, (i) => path(`M${corner(1, i)}L${corner(1, i + 1)}L${corner(0.66, i)}Z`, light(i * 3))) +
    times(8, (i) => path(`M${corner(0.66, i)}L${corner(0.66, i + 1)}L${corner(1, i + 1)}Z`, light(i * 5 + 1))) +
    times(8, (i) => path(`M0 0L${corner(0.66, i)}L${corner(0.66, i + 1)}Z`, light(i * 2 + 2), 'opacity=".92"'))
  );
};

const ROSE_LIGHTS = ['#FFE9EF', '#F7A8BC', '#D94F7C', '#FFC9D6', '#A92C5C'];
const SEA_LIGHTS = ['#E4FFFA', '#8FE3D4', '#2BA698', '#C2F5EC', '#0F6E66'];

const glimmerfold: BrandArt = {
  scene:
    gradient('g1', 40, '#1C1030', '#3B1C4A', '#5A2350') +
    background('url(#g1)') +
    times(9, (index) => line(`M${500 + index * 64} -20L${330 + index * 64} 660`, '#E8C37B', 1.6, 'opacity=".22"')) +
    group('translate(724 300) rotate(10)', gem(232, ROSE_LIGHTS)) +
    group('translate(930 520) rotate(-14)', gem(96, SEA_LIGHTS)) +
    group('translate(496 516) rotate(30)', gem(52, ['#FFF7DC', '#F4D58A', '#D9A53C', '#FFE9B0'])),
  lettering:
    text('glimmerfold', 60, 122, 70, 'Jura', '#F4E1BC', 'font-weight="500" letter-spacing="2"') +
    text('STONES WITH A STORY', 64, 164, 19, 'Jura', '#E8C37B', 'font-weight="600" letter-spacing="5"'),
  logo: rect(0, 0, 100, 100, '#2A1539') + group('translate(50 50)', gem(38, ROSE_LIGHTS)),
};

const RAINBOW = ['#E4572E', '#F3A712', '#FFF1D0', '#76B5A0', '#29335C'];

const rainbow = (x: number, y: number, radius: number): string =>
  RAINBOW.map((color, index) => {
    const r = radius * (1 - index * 0.17);
    return path(`M${round(x - r)} ${y}A${round(r)} ${round(r)} 0 0 1 ${round(x + r)} ${y}Z`, color);
  }).join('') +
  path(
    `M${round(x - radius * 0.15)} ${y}A${round(radius * 0.15)} ${round(radius * 0.15)} 0 0 1 ${round(x + radius * 0.15)} ${y}Z`,
    '#FBE3C2',
  );

const button = (x: number, y: number, radius: number, color: string): string =>
  circle(x, y, radius, color) +
  circle(x, y, radius * 0.76, 'none', 'stroke="#fff" stroke-width="3" opacity=".6"') +
  times(4, (index) => circle(...polar(x, y, radius * 0.3, 45 + index * 90), radius * 0.12, '#FBE3C2'));

const thimbleroot: BrandArt = {
  scene:
    background('#FBE3C2') +
    rainbow(800, 638, 300) +
    rainbow(478, 638, 190) +
    rainbow(1010, 330, 150) +
    rainbow(640, 330, 118) +
    button(560, 96, 42, '#29335C') +
    button(706, 134, 30, '#E4572E') +
    button(852, 84, 46, '#76B5A0') +
    button(300, 560, 36, '#F3A712'),
  lettering:
    text('thimble', 58, 190, 104, 'Comfortaa', '#29335C', 'font-weight="700" letter-spacing="-4"') +
    text('root', 58, 288, 104, 'Comfortaa', '#E4572E', 'font-weight="700" letter-spacing="-4"') +
    text('clothes to climb in', 62, 340, 30, 'Comfortaa', '#29335C', 'font-weight="600"'),
  logo: rect(0, 0, 100, 100, '#FBE3C2') + rainbow(50, 74, 40),
};

/** The print of a left sole; mirrored it is the right one. */
const sole = (ink: string): string =>
  path('M-30 -96C-12 -124 38 -112 42 -66C45 -34 32 -18 30 8L-32 2C-36 -28 -46 -66 -30 -96Z', ink) +
  path('M-30 20L30 26C34 62 26 92 0 94C-28 94 -36 56 -30 20Z', ink) +
  times(5, (index) => line(`M-30 ${-84 + index * 18}L38 ${-78 + index * 18}`, '#B5472C', 5, 'opacity=".85"')) +
  times(3, (index) => line(`M-24 ${42 + index * 16}L24 ${46 + index * 16}`, '#B5472C', 5, 'opacity=".85"'));

const hobnail: BrandArt = {
  scene:
    background('#B5472C') +
    times(5, (row) =>
      path(
        `M-20 ${90 + row * 132}Q250 ${40 + row * 132} 520 ${96 + row * 132}T1040 ${80 + row * 132}`,
        'none',
        'stroke="#C65A3B" stroke-width="26"',
      ),
    ) +
    times(7, (index) => {
      const left = index % 2 === 0;
      const x = 470 + index * 88;
      const y = 560 - index * 74 + (left ? -66 : 44);
      return group(`translate(${x} ${y}) rotate(52) scale(${left ? 0.86 : -0.86} .86)`, sole('#FBEBD3'));
    }),
  lettering:
    text('HOBNAIL', 56, 140, 132, 'Bebas Neue', '#FBEBD3', 'letter-spacing="5"') +
    text('SHOES FOR THE LONG WAY', 60, 186, 26, 'League Spartan', '#FFC9A8', 'font-weight="600" letter-spacing="2"'),
  logo: rect(0, 0, 100, 100, '#B5472C') + group('translate(50 52) rotate(18) scale(.4)', sole('#FBEBD3')),
};

/** An owl that is mostly its glasses. */
const owl = (): string =>
  path('M-190 -120C-150 -96 150 -96 190 -120C206 -40 200 170 0 190C-200 170 -206 -40 -190 -120Z', '#6B4E8E') +
  times(3, (row) =>
    times(5 - row, (index) => {
      const x = (index - (4 - row) / 2) * 46;
      return path(`M${x - 20} ${76 + row * 30}a20 20 0 0 0 40 0Z`, '#8B6DB0');
    }),
  ) +
  circle(-82, -8, 76, '#FFF8E6') +
  circle(82, -8, 76, '#FFF8E6') +
  circle(-82, -8, 76, 'none', 'stroke="#17253B" stroke-width="17"') +
  circle(82, -8, 76, 'none', 'stroke="#17253B" stroke-width="17"') +
  line('M-10 -20Q0 -32 10 -20M-158 -18L-196 -34M158 -18L196 -34', '#17253B', 15) +
  circle(-70, -4, 31, '#17253B') +
  circle(70, -4, 31, '#17253B') +
  circle(-60, -15, 10, '#fff') +
  circle(80, -15, 10, '#fff') +
  path('M-18 40H18L0 74Z', '#F6A21E');

const owlet: BrandArt = {
  scene:
    background('#BFE6D9') +
    times(13, (index) => {
      const [x, y] = polar(722, 330, 680, index * 27.7);
      return line(`M722 330L${x} ${y}`, '#AEDCCD', 46);
    }) +
    group('translate(722 344) scale(1.28)', owl()),
  lettering:
    text('owlet', 58, 316, 132, 'Quicksand', '#17253B', 'font-weight="700" letter-spacing="-6"') +
    text('see it again', 66, 366, 34, 'Quicksand', '#6B4E8E', 'font-weight="700"'),
  logo: rect(0, 0, 100, 100, '#BFE6D9') + group('translate(50 48) scale(.22)', owl()),
};

/** A record with its grooves and label. */
const record = (radius: number, label: string, ring: string): string =>
  circle(6, 10, radius, '#000', 'opacity=".25"') +
  circle(0, 0, radius, '#16130F') +
  times(9, (index) => circle(0, 0, radius * (0.94 - index * 0.062), 'none', 'stroke="#3A332B" stroke-width="2.4"')) +
  path(
    `M0 0L${polar(0, 0, radius, -62).join(' ')}A${radius} ${radius} 0 0 1 ${polar(0, 0, radius, -38).join(' ')}Z`,
    '#fff',
    'opacity=".13"',
  ) +
  path(
    `M0 0L${polar(0, 0, radius, 118).join(' ')}A${radius} ${radius} 0 0 1 ${polar(0, 0, radius, 142).join(' ')}Z`,
    '#fff',
    'opacity=".13"',
  ) +
  circle(0, 0, radius * 0.36, label) +
  circle(0, 0, radius * 0.26, 'none', `stroke="${ring}" stroke-width="${round(radius * 0.03)}"`) +
  circle(0, 0, radius * 0.045, '#F3E3C3');

const needlegroove: BrandArt = {
  scene:
    background('#E8A628') +
    times(5, (index) =>
      rect(0, 400 + index * 50, WIDTH, 25, ['#D9481C', '#B93A16', '#7E2A12', '#4A1C0E', '#2B120A'][index] ?? ''),
    ) +
    group('translate(728 306)', record(276, '#D9481C', '#F3E3C3')) +
    line('M968 40L946 300L846 388', '#F3E3C3', 15) +
    group('translate(838 394) rotate(-42)', rect(-30, -16, 60, 32, '#F3E3C3', 'rx="6"')) +
    circle(968, 40, 42, '#F3E3C3') +
    circle(968, 40, 20, '#16130F'),
  lettering:
    text('Needle', 54, 160, 120, 'Lobster Two', '#2B120A', 'font-weight="700"') +
    text('groove', 54, 268, 120, 'Lobster Two', '#FFF3D6', 'font-weight="700"') +
    text('RECORDS &amp; COFFEE', 60, 326, 25, 'League Spartan', '#2B120A', 'font-weight="600" letter-spacing="3"'),
  logo: rect(0, 0, 100, 100, '#E8A628') + group('translate(50 50)', record(40, '#D9481C', '#F3E3C3')),
};

export const WARDROBE_ART = { glimmerfold, thimbleroot, hobnail, owlet, needlegroove };
