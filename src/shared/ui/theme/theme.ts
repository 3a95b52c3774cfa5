/**
 * The theme that components draw with, and how a brand's colours become one.
 *
 * The two base themes are built once and shared by everybody; a brand, an instance or the
 * product scope lays a partial theme over one of them and never changes the base.
 */
import { mergeObject } from '@/core/util/objects';
import {
  adaptiveBlendColor,
  type ColorMode,
  darken,
  generatePrimaryLevels,
  getContrastColor,
  getContrastMode,
  lighten,
} from './colors';
import { DarkColors, LightColors, OrvikColors, type Palette } from './palettes';
import { SHADOW, type ShadowLevels } from './shadows';
import {
  BORDER_RADIUS,
  BORDER_WIDTH,
  type BorderRadiusKey,
  type BorderWidthKey,
  FONT_SIZE,
  type FontSizeKey,
  NARROW_SPACING,
  SIZE,
  type SizeKey,
  SPACING,
  type SpacingKey,
} from './tokens';

export const FONT_FAMILY = 'Dorurorer';

export interface Theme {
  readonly mode: ColorMode;
  readonly fontFamily: string;
  readonly fontSize: Readonly<Record<FontSizeKey, number>>;
  readonly spacing: Readonly<Record<SpacingKey, number>>;
  readonly size: Readonly<Record<SizeKey, number>>;
  readonly borderRadius: Readonly<Record<BorderRadiusKey, number>>;
  readonly borderWidth: Readonly<Record<BorderWidthKey, number>>;
  readonly colors: Palette;
  readonly shadow: ShadowLevels;
  /** Of a window where texts that usually stand on one line need more. */
  readonly isNarrow: boolean;
}

type ThemeOverrides = {
  readonly [Field in keyof Theme]?: Theme[Field] extends object ? DeepPartial<Theme[Field]> : Theme[Field];
};

type DeepPartial<Value> = Value extends object ? { readonly [Key in keyof Value]?: DeepPartial<Value[Key]> } : Value;

/** The colours of a brand for one mode, as card masters, merchants and offers carry them. */
interface BrandStylePart {
  readonly primary?: string | null;
  readonly accent?: string | null;
  readonly text?: string | null;
  readonly secondary?: string | null;
  readonly background?: string | null;
}

export interface BrandStyle {
  readonly light?: BrandStylePart | null;
  readonly dark?: BrandStylePart | null;
  readonly font?: string | null;
}

interface ThemeTokens {
  readonly FONT_SIZE: Theme['fontSize'];
  readonly SPACING: Theme['spacing'];
  readonly SIZE: Theme['size'];
  readonly BORDER_RADIUS: Theme['borderRadius'];
  readonly BORDER_WIDTH: Theme['borderWidth'];
}

export function createThemes(tokens: ThemeTokens, isNarrow = false): Readonly<Record<ColorMode, Theme>> {
  const shared = {
    fontFamily: FONT_FAMILY,
    fontSize: tokens.FONT_SIZE,
    spacing: tokens.SPACING,
    size: tokens.SIZE,
    borderRadius: tokens.BORDER_RADIUS,
    borderWidth: tokens.BORDER_WIDTH,
    isNarrow,
  };
  return {
    light: { ...shared, mode: 'light', colors: LightColors, shadow: SHADOW.light },
    dark: { ...shared, mode: 'dark', colors: DarkColors, shadow: SHADOW.dark },
  };
}

const TOKENS = { FONT_SIZE, SPACING, SIZE, BORDER_RADIUS, BORDER_WIDTH };
export const THEMES = createThemes(TOKENS);
export const NARROW_THEMES = createThemes({ ...TOKENS, SPACING: NARROW_SPACING }, true);

export const ORVIK_THEME_OVERRIDES: ThemeOverrides = { colors: OrvikColors };

/**
 * The partial theme of a brand; empty when the brand names no main colour.
 *
 * A brand with its own background decides by it whether its theme is a light or a dark
 * one, unless the caller forces the mode.
 */
export function buildThemeOverrides(style: BrandStyle, mode: ColorMode, forced = false): ThemeOverrides {
  const part = style[mode];
  const main = part?.primary ?? style.dark?.primary ?? style.light?.primary;
  if (!main) return {};

  const effectiveMode = !forced && part?.background ? getContrastMode(part.background) : mode;
  const isDark = effectiveMode === 'dark';
  const surface = THEMES[effectiveMode].colors.background.primary;
  const accent = part?.accent || main;
  const brandText = part?.text || (isDark ? lighten(main, 0.1) : darken(main, 0.1));

  return {
    mode: effectiveMode,
    colors: {
      primary: {
        ...generatePrimaryLevels(main, effectiveMode),
        main,
        subtle: adaptiveBlendColor(main, surface, effectiveMode),
        contrastText: getContrastColor(main),
      },
      semantic: {
        info: {
          main: accent,
          text: accent,
          contrastText: getContrastColor(accent),
          subtle: adaptiveBlendColor(accent, surface, effectiveMode),
        },
      },
      text: { brand: brandText, brandSecondary: isDark ? darken(brandText, 0.2) : lighten(brandText, 0.2) },
      background: { brand: part?.background || main },
    },
  };
}

export function applyOverridesToTheme(theme: Theme, overrides: ThemeOverrides): Theme {
  return mergeObject(theme, overrides) as Theme;
}
