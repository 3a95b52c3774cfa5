import {
  applyOpacity,
  blendWithBackground,
  colorToRgbo,
  darken,
  generatePrimaryLevels,
  getContrastColor,
  getContrastRatio,
  hslToHex,
  isGray,
  isTransparent,
  lighten,
  rgbToHex,
  toGray,
  toReadable,
  toReadablePair,
} from './colors';
import { DarkColors, LightColors } from './palettes';

it.each([
  ['#ffb300', { r: 255, g: 179, b: 0, o: 1 }],
  ['#FFB30080', { r: 255, g: 179, b: 0, o: 128 / 255 }],
  ['#fff', { r: 255, g: 255, b: 255, o: 1 }],
  ['rgba(1, 2, 3, 0.4)', { r: 1, g: 2, b: 3, o: 0.4 }],
  ['rgb(1,2,3)', { r: 1, g: 2, b: 3, o: 1 }],
  ['transparent', { r: 0, g: 0, b: 0, o: 0 }],
  ['not a colour', { r: 0, g: 0, b: 0, o: 1 }],
])('reads %s', (text, channels) => {
  expect(colorToRgbo(text)).toEqual(channels);
});

it('reads back every colour text that it writes', () => {
  const translucent = applyOpacity('#336699', 0.25);
  expect(colorToRgbo(translucent)).toEqual({ r: 0x33, g: 0x66, b: 0x99, o: 0.25 });
  expect(colorToRgbo(applyOpacity(translucent, 0.5)).o).toBeCloseTo(0.125);
  expect(isTransparent(applyOpacity('#336699', 0))).toBe(true);
  expect([applyOpacity('#336699', 1), lighten('#336699', 0), darken('#336699', 0)]).toEqual(Array(3).fill('#336699'));
  expect(rgbToHex(255, 255, 255)).toBe('#ffffff');
  expect(hslToHex(120, 1, 0.25)).toBe('#008000');
});

it('lays a translucent colour over its background', () => {
  expect(blendWithBackground('rgba(255, 0, 0, 0)', '#102030')).toEqual(colorToRgbo('#102030'));
  expect(blendWithBackground('#ff0000', '#102030')).toEqual(colorToRgbo('#ff0000'));
  expect(blendWithBackground('rgba(255, 255, 255, 0.5)', '#000000')).toEqual({ r: 127.5, g: 127.5, b: 127.5, o: 1 });
});

it('knows greys, and the grey that is as light as a colour', () => {
  expect([...Object.values(LightColors.neutral), ...Object.values(DarkColors.neutral)].every(isGray)).toBe(true);
  expect(isGray('#ffb300')).toBe(false);
  expect(isGray(toGray('#ffb300'))).toBe(true);
  expect(getContrastRatio(toGray('#ffb300'), '#ffb300')).toBeCloseTo(1, 1);
});

it('scales a brand colour as the base palettes are scaled', () => {
  expect(generatePrimaryLevels('#ffb300', 'light')).toMatchObject({ level3: '#ffe199', level5: '#ffb300' });
  expect(generatePrimaryLevels('#ffb300', 'dark')).toMatchObject({ level1: '#332400', level5: '#ffb300' });
});

/** Twelve hues in five lightnesses: whatever a brand sends. */
const BRANDS = [0.1, 0.3, 0.5, 0.7, 0.9].flatMap((lightness) =>
  Array.from({ length: 12 }, (_, index) => hslToHex(index * 30, 0.9, lightness)),
);

it.each(BRANDS)('makes text readable with %s', (brand) => {
  expect(getContrastRatio(getContrastColor(brand), brand)).toBeGreaterThanOrEqual(4.5);
  expect(getContrastRatio(toReadable(brand, ['#FFFFFF', '#DBDBDB']), '#DBDBDB')).toBeGreaterThanOrEqual(4.5);
  for (const text of ['#FFFFFF', '#000000', '#c08040']) {
    const { fill, onFill } = toReadablePair(brand, text);
    expect(getContrastRatio(onFill, fill)).toBeGreaterThanOrEqual(4.5);
  }
});
