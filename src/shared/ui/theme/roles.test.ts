/*
 * Checks how role names become colours, and how a stored brand style becomes plain data. Contrast
 * is tested on the three fixed palettes and on two with brand colours laid over them, so that the
 * adjustment of unreadable text is exercised too.
 */
import { getContrastRatio } from './colors';
import { DarkColors, LightColors, OrvikColors } from './palettes';
import { detachBrandStyle, resolveColorValue, resolveColorVariant, resolveTextColor } from './roles';
import { applyOverridesToTheme, buildThemeOverrides, THEMES } from './theme';

/**
 * Each colour is close in brightness to the surfaces of its mode, so as `info` text it would fail
 * unless resolveTextColor moved it.
 */
const paleBrand = { light: { primary: '#fff2a8' }, dark: { primary: '#1b1464' } };
const PALETTES = {
  light: LightColors,
  dark: DarkColors,
  product: OrvikColors,
  'pale brand, light': applyOverridesToTheme(THEMES.light, buildThemeOverrides(paleBrand, 'light')).colors,
  'deep brand, dark': applyOverridesToTheme(THEMES.dark, buildThemeOverrides(paleBrand, 'dark')).colors,
};
/**
 * 'disabled' and 'inverse' are left out because resolveTextColor returns them as given, whatever
 * their contrast.
 */
const ROLES = [
  ...['emphasis', 'primary', 'secondary', 'tertiary', 'hint', 'brand', 'brandSecondary'],
  ...['success', 'error', 'warning', 'info'],
];

it.each(Object.entries(PALETTES))('draws text that can be read on every surface: %s', (_, colors) => {
  const { primary, secondary, tertiary, grouped, elevated } = colors.background;
  for (const role of ROLES) {
    for (const surface of [primary, secondary, tertiary, grouped, elevated]) {
      const ratio = getContrastRatio(resolveTextColor(colors, role), surface);
      // Comparing whole objects makes a failure name the role and surface concerned.
      expect({ role, surface, isReadable: ratio >= 4.5 }).toEqual({ role, surface, isReadable: true });
    }
  }
});

it('keeps a colour that the caller chose, and the palette where it is readable', () => {
  // White is hard to read on these surfaces, but a name that is itself the resolved colour is
  // returned before any adjustment.
  expect(resolveTextColor(LightColors, '#FFFFFF')).toBe('#FFFFFF');
  expect(resolveTextColor(DarkColors, 'brand')).toBe(DarkColors.text.brand);
  expect(resolveTextColor(LightColors)).toBe(LightColors.text.primary);
});

// These are the palette's raw values: 'warning' stays #E4AF00 here, as only resolveTextColor
// adjusts for contrast.
it.each([
  [undefined, '#171717'],
  ['', '#171717'],
  ['warning', '#E4AF00'],
  ['secondary', '#404040'],
  ['#FFFFFF', '#FFFFFF'],
])('resolves the text colour %p', (name, color) => {
  expect(resolveColorValue(LightColors, name)).toBe(color);
});

// 'secondary' is a control role here, filled with neutral.level3. A colour outside the tables
// becomes its own fill and foreground, and `isCustom` is true.
it.each([
  ['brandSecondary', { fill: '#332400', onFill: '#ffc533', foreground: '#ffc533', isCustom: false }],
  ['secondary', { fill: '#454545', onFill: 'rgba(255, 255, 255, 0.9)', isCustom: false }],
  ['error', { fill: '#ef4444', onFill: '#FFFFFF', foreground: '#f87171', isCustom: false }],
  ['#000000', { fill: '#000000', onFill: '#FFFFFF', foreground: '#000000', isCustom: true }],
])('resolves the control colour %s', (role, variant) => {
  expect(resolveColorVariant(DarkColors, role)).toMatchObject(variant);
});

it('detaches a brand style from its record', () => {
  const light = { primary: '#112233' };
  const record = { light: undefined, toJSON: () => ({ light, font: 'Serif' }) };
  const detached = detachBrandStyle(record);
  // The record's own `light` is undefined, so this value can only come from toJSON. The copy also
  // has an undefined `dark`, which toEqual ignores.
  expect(detached).toEqual({ light: { primary: '#112233' }, font: 'Serif' });
  expect(detached?.light).not.toBe(light);
  expect(detachBrandStyle(null)).toBeUndefined();
});

it('counts a style whose record is gone as none', () => {
  const gone = {
    toJSON() {
      throw new Error('Accessing object which has been invalidated or deleted');
    },
  };
  // The wording of the message selects the debug log instead of the warning.
  expect(detachBrandStyle(gone)).toBeUndefined();
});
