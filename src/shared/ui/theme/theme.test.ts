/*
 * Checks which colours and mode a brand style yields, and that laying them over a theme leaves the
 * shared base themes as they were.
 */
import { adaptiveBlendColor, darken, lighten } from './colors';
import { OrvikColors } from './palettes';
import { applyOverridesToTheme, buildThemeOverrides, ORVIK_THEME_OVERRIDES, THEMES } from './theme';

it('themes the dark mode from a light part alone', () => {
  const { mode, colors } = buildThemeOverrides({ light: { primary: '#336699' } }, 'dark');
  expect(mode).toBe('dark');
  expect(colors?.primary).toMatchObject({ main: '#336699', contrastText: '#FFFFFF' });
  expect(colors?.semantic?.info?.main).toBe('#336699');
  // In dark mode the brand text is the main colour lightened by 0.1; in light mode it is darkened.
  expect(colors?.text?.brand).toBe(lighten('#336699', 0.1));
  expect(colors?.background?.brand).toBe('#336699');
});

it.each([
  {},
  { dark: { accent: '#112233', text: '#ffffff' } },
  { dark: { primary: '' }, light: { primary: '#336699' } },
])('leaves the theme alone without a main colour: %j', (style) => {
  // An accent or text colour alone is not enough: without a main colour the function returns
  // before it builds anything.
  expect(buildThemeOverrides(style, 'dark')).toEqual({});
});

it('follows the background of a brand, unless the mode is forced', () => {
  const style = { dark: { primary: '#336699', background: '#FFFFFF' } };
  const free = buildThemeOverrides(style, 'dark');
  // Dark is asked for, but the white background makes the theme light, while the colours still
  // come from the dark part.
  expect(free.mode).toBe('light');
  expect(free.colors?.text?.brand).toBe(darken('#336699', 0.1));
  // #EAEAEA is the light palette's primary background: tints blend with the surface of the
  // resulting mode, not the requested one.
  expect(free.colors?.primary?.subtle).toBe(adaptiveBlendColor('#336699', '#EAEAEA', 'light'));
  expect(free.colors?.background?.brand).toBe('#FFFFFF');
  expect(buildThemeOverrides(style, 'dark', true).mode).toBe('dark');
});

it('lays overrides over a theme and changes neither', () => {
  // A snapshot as text also reveals writes to nested objects.
  const before = JSON.stringify(THEMES);
  const product = applyOverridesToTheme(THEMES.dark, ORVIK_THEME_OVERRIDES);
  expect(product).toEqual({ ...THEMES.dark, colors: OrvikColors });
  applyOverridesToTheme(THEMES.light, buildThemeOverrides({ light: { primary: '#336699' } }, 'light'));
  expect(JSON.stringify(THEMES)).toBe(before);
});
