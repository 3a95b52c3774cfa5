/*
 * Defines the shape of a colour table and three full tables of it: light, dark and the product's
 * own. theme.ts builds the two base themes from the first two and lays the third, or part of a
 * brand's colours, over a base. Components name a role, and roles.ts looks it up here by key, so
 * renaming a key changes what a name resolves to. The tables are shared objects and must not be
 * changed in place: roles.ts remembers readable colours per palette object and would go on
 * returning those found for the old values.
 */
import type { TonalScale } from './colors';

/**
 * For a control, resolveColorVariant takes `main` as the fill, `contrastText` as what stands on it
 * and `text` as the foreground on the screen. With DarkColors, 'error' gives the fill #ef4444 and
 * the foreground #f87171.
 */
interface SemanticColors {
  readonly main: string;
  /**
   * Has to be legible on the screen, not on `main`. resolveTextColor may still replace it with a
   * more readable shade, while resolveColorVariant passes it on unchanged.
   */
  readonly text: string;
  readonly contrastText: string;
  /**
   * A faint tint of the colour. For a brand's `info`, buildThemeOverrides blends it from the
   * accent and the surface instead of using the value here.
   */
  readonly subtle: string;
}

export interface Palette {
  /**
   * `level6` has two uses in the 'brandSecondary' control: it is drawn on `subtle` and also
   * directly on the screen, so it must stand out from both.
   */
  readonly primary: TonalScale & { readonly main: string; readonly contrastText: string; readonly subtle: string };
  /**
   * Levels run by distance from the screen, not by lightness: `level7` is #171717 in the light
   * palette and #fafafa in the dark one. Controls rely on this, filling 'primary' with level7,
   * 'secondary' with level3 and 'tertiary' with level2.
   */
  readonly neutral: TonalScale;
  /** `info` is the accent, of what is chosen or comes next; `system` the blue of what looks like the phone's own. */
  readonly semantic: Readonly<Record<'success' | 'error' | 'warning' | 'info' | 'system', SemanticColors>>;
  /**
   * These keys must stay distinct from those of `semantic`, which resolveColorValue searches
   * first. `primary` is also the answer when no name is given.
   */
  readonly text: Readonly<
    Record<
      'emphasis' | 'primary' | 'secondary' | 'tertiary' | 'disabled' | 'brand' | 'brandSecondary' | 'inverse' | 'hint',
      string
    >
  >;
  /**
   * Text is made readable against primary, secondary, tertiary, grouped and elevated, so a change
   * to one of these five can shift the text colours drawn. `inverted` and `brand` take no part in
   * that.
   */
  readonly background: Readonly<
    Record<'primary' | 'secondary' | 'tertiary' | 'grouped' | 'elevated' | 'inverted' | 'brand', string>
  >;
  readonly border: Readonly<Record<'primary' | 'secondary' | 'tertiary', string>>;
}

/**
 * Some text colours here are only a starting point: brand #e9a300 reaches a contrast of about 2.2
 * on white, so resolveTextColor draws a more readable shade instead. `text.inverse` is white
 * because the 'primary' control puts it on neutral.level7, #171717.
 */
export const LightColors: Palette = {
  primary: {
    level1: '#fff6de',
    level2: '#fff0cc',
    level3: '#ffe099',
    level4: '#ffd166',
    level5: '#ffb300',
    level6: '#e6a000',
    level7: '#DB9900',
    main: '#ffb300',
    contrastText: '#FFFFFF',
    subtle: '#fff8e6',
  },
  neutral: {
    level1: '#fafafa',
    level2: '#f5f5f5',
    level3: '#e5e5e5',
    level4: '#d4d4d4',
    level5: '#a3a3a3',
    level6: '#525252',
    level7: '#171717',
  },
  semantic: {
    success: { main: '#10b981', text: '#10b981', contrastText: '#ffffff', subtle: '#d1fae5' },
    error: { main: '#ef4444', text: '#ef4444', contrastText: '#ffffff', subtle: '#fee2e2' },
    warning: { main: '#ffe385', text: '#E4AF00', contrastText: '#4A4A4A', subtle: '#fff9e7' },
    info: { main: '#b97000', text: '#934e00', contrastText: '#000000', subtle: '#fff8e6' },
    system: { main: '#0a84ff', text: '#0a84ff', contrastText: '#ffffff', subtle: '#cce5ff' },
  },
  text: {
    emphasis: '#000000',
    primary: '#171717',
    secondary: '#404040',
    tertiary: '#8c8c8c',
    disabled: '#828282',
    brand: '#e9a300',
    brandSecondary: '#e6a000',
    inverse: '#ffffff',
    hint: '#8c8c8c',
  },
  background: {
    primary: '#EAEAEA',
    secondary: '#E2E2E2',
    tertiary: '#DBDBDB',
    grouped: '#F5F5F5',
    elevated: '#FFFFFF',
    inverted: '#000000',
    brand: '#ffb300',
  },
  border: {
    primary: 'rgba(0, 0, 0, 0.2)',
    secondary: 'rgba(0, 0, 0, 0.1)',
    tertiary: 'rgba(0, 0, 0, 0.05)',
  },
};

/**
 * Most text roles are white at falling opacity, so their contrast depends on the surface beneath.
 * The surfaces keep the light palette's order, from tertiary as the darkest to elevated as the
 * lightest.
 */
export const DarkColors: Palette = {
  primary: {
    level1: '#332400',
    level2: '#4D2E00',
    level3: '#663C00',
    level4: '#804A00',
    level5: '#ffb300',
    level6: '#ffc533',
    level7: '#ffd966',
    main: '#ffb300',
    contrastText: '#000000',
    subtle: '#332400',
  },
  neutral: {
    level1: '#1F1F1F',
    level2: '#323232',
    level3: '#454545',
    level4: '#606060',
    level5: '#909090',
    level6: '#d4d4d4',
    level7: '#fafafa',
  },
  semantic: {
    success: { main: '#16a34a', text: '#22c55e', contrastText: '#FFFFFF', subtle: '#1a3a2e' },
    error: { main: '#ef4444', text: '#f87171', contrastText: '#FFFFFF', subtle: '#3a1a1a' },
    warning: { main: '#ffdd6c', text: '#ffd13b', contrastText: '#4A4A4A', subtle: '#423D0F' },
    info: { main: '#ffb300', text: '#ffb300', contrastText: '#000000', subtle: '#332400' },
    system: { main: '#0A84FF', text: '#258FF9', contrastText: '#FFFFFF', subtle: '#1a2e3a' },
  },
  text: {
    emphasis: '#ffffff',
    primary: 'rgba(255, 255, 255, 0.9)',
    secondary: 'rgba(255, 255, 255, 0.7)',
    tertiary: 'rgba(255, 255, 255, 0.5)',
    disabled: 'rgba(255, 255, 255, 0.3)',
    brand: '#ffb300',
    brandSecondary: '#ffc533',
    inverse: '#000000',
    hint: 'rgba(255, 255, 255, 0.5)',
  },
  background: {
    primary: '#242424',
    secondary: '#1E1E1E',
    tertiary: '#1C1C1C',
    grouped: '#303030',
    elevated: '#383838',
    inverted: '#F5F5F5',
    brand: '#ffb300',
  },
  border: {
    primary: 'rgba(255, 255, 255, 0.25)',
    secondary: 'rgba(255, 255, 255, 0.15)',
    tertiary: 'rgba(255, 255, 255, 0.05)',
  },
};

/** The product's own look on the screens before sign-in: white on amber and charcoal. */
export const OrvikColors: Palette = {
  primary: {
    level1: 'rgba(255, 255, 255, 0.2)',
    level2: 'rgba(255, 255, 255, 0.35)',
    level3: 'rgba(255, 255, 255, 0.5)',
    level4: 'rgba(255, 255, 255, 0.7)',
    level5: '#FFFFFF',
    level6: 'rgba(0, 0, 0, 0.06)',
    level7: 'rgba(0, 0, 0, 0.2)',
    main: '#ffffff',
    contrastText: 'rgba(0, 0, 0, 0.67)',
    subtle: 'rgba(255, 255, 255, 0.2)',
  },
  neutral: {
    level1: '#262626',
    level2: '#303030',
    level3: '#404040',
    level4: '#606060',
    level5: '#909090',
    level6: '#d4d4d4',
    level7: '#fafafa',
  },
  semantic: {
    success: { main: '#16a34a', text: '#22c55e', contrastText: '#FFFFFF', subtle: '#1a3a2e' },
    error: { main: '#d32f2f', text: '#d32f2f', contrastText: '#FFFFFF', subtle: '#f69809' },
    warning: { main: '#ffdd6c', text: '#ffd13b', contrastText: '#4A4A4A', subtle: '#423D0F' },
    info: { main: '#ffb300', text: '#ffb300', contrastText: '#000000', subtle: '#332400' },
    system: { main: '#0A84FF', text: '#258FF9', contrastText: '#FFFFFF', subtle: '#1a2e3a' },
  },
  text: {
    emphasis: '#ffffff',
    primary: '#FFFFFF',
    secondary: 'rgba(255, 255, 255, 0.7)',
    tertiary: 'rgba(255, 255, 255, 0.5)',
    disabled: 'rgba(255, 255, 255, 0.3)',
    brand: '#FFFFFF',
    brandSecondary: 'rgba(0, 0, 0, 0.06)',
    inverse: '#000000',
    hint: 'rgba(255, 255, 255, 0.5)',
  },
  background: {
    primary: '#252525',
    secondary: '#1E1E1E',
    tertiary: '#1A1A1A',
    grouped: '#2A2A2A',
    elevated: '#303030',
    inverted: '#FFFFFF',
    brand: '#ffb300',
  },
  border: {
    primary: 'rgba(255, 255, 255, 0.25)',
    secondary: 'rgba(255, 255, 255, 0.15)',
    tertiary: 'rgba(255, 255, 255, 0.1)',
  },
};
