/**
 * Turns the colour a component asks for by name ("brand", "secondary", "error", or a colour
 * itself) into colours of the current theme.
 */
import { logger } from '@/core/log/logger';
import { getContrastColor, SIGN_CONTRAST, toReadable } from './colors';
import type { Palette } from './palettes';
import type { BrandStyle } from './theme';

export type SemanticRole = keyof Palette['semantic'];
type TextRole = keyof Palette['text'];
type ControlRole = 'brand' | 'brandSecondary' | 'primary' | 'secondary' | 'tertiary' | SemanticRole;

/** A role name or any colour text; the names stay visible to the editor. */
export type ColorName = TextRole | SemanticRole | (string & {});
export type ControlColor = ControlRole | (string & {});

interface ColorVariant {
  /** A filled surface. */
  readonly fill: string;
  /** Text and icons on that surface. */
  readonly onFill: string;
  /** Text, icons and outlines on the screen's own background. */
  readonly foreground: string;
  /** The role was a colour of its own, not one of the palette's. */
  readonly isCustom: boolean;
}

/** The palette's colour for a text or semantic role; any other name is a colour already. */
export function resolveColorValue(colors: Palette, name?: ColorName | null): string {
  if (!name) return colors.text.primary;
  if (isKeyOf(colors.semantic, name)) return colors.semantic[name].text;
  if (isKeyOf(colors.text, name)) return colors.text[name];
  return name;
}

/** Roles that are meant to be faint, or for a surface of the opposite mode. */
const DRAWN_AS_GIVEN: ReadonlySet<string> = new Set<TextRole>(['disabled', 'inverse']);

const readableColors = new WeakMap<Palette, Map<string, string>>();

/**
 * The colour that text and icons of a role are drawn in: the palette's own where it can be
 * read on every surface of the theme, else the nearest one that can. Brands bring colours
 * that were chosen for their logo, not for small type.
 */
export function resolveTextColor(colors: Palette, name?: ColorName | null): string {
  const color = resolveColorValue(colors, name);
  if (name && (color === name || DRAWN_AS_GIVEN.has(name))) return color;
  return readableOnTheme(colors, color);
}

export function readableOnTheme(colors: Palette, color: string): string {
  const known = readableColors.get(colors) ?? new Map<string, string>();
  readableColors.set(colors, known);
  const { primary, secondary, tertiary, grouped, elevated } = colors.background;
  const readable = known.get(color) ?? toReadable(color, [primary, secondary, tertiary, grouped, elevated]);
  known.set(color, readable);
  return readable;
}

/** The signs and outlines of what is chosen: the theme's own colour, deep enough to be seen on a light screen. */
export const chosenColor = ({ primary, background }: Palette): string =>
  toReadable(primary.main, [background.primary], SIGN_CONTRAST);

const CONTROL_ROLES: Readonly<
  Record<Exclude<ControlRole, SemanticRole>, (colors: Palette) => [fill: string, onFill: string, foreground: string]>
> = {
  brand: ({ primary, text }) => [primary.main, primary.contrastText, text.brand],
  brandSecondary: ({ primary }) => [primary.subtle, primary.level6, primary.level6],
  primary: ({ neutral, text }) => [neutral.level7, text.inverse, text.primary],
  secondary: ({ neutral, text }) => [neutral.level3, text.primary, text.secondary],
  tertiary: ({ neutral, text }) => [neutral.level2, text.secondary, text.tertiary],
};

export function resolveColorVariant(colors: Palette, role: ControlColor): ColorVariant {
  if (isKeyOf(CONTROL_ROLES, role)) {
    const [fill, onFill, foreground] = CONTROL_ROLES[role](colors);
    return { fill, onFill, foreground, isCustom: false };
  }
  if (isKeyOf(colors.semantic, role)) {
    const { main, contrastText, text } = colors.semantic[role];
    return { fill: main, onFill: contrastText, foreground: text, isCustom: false };
  }
  return { fill: role, onFill: getContrastColor(role), foreground: role, isCustom: true };
}

/** A stored record's way to plain data. */
interface Stored {
  toJSON(): BrandStyle;
}

/**
 * A plain copy of a brand style, because synchronisation may delete the stored record while
 * a screen still draws with it. A record that is gone already counts as no style.
 */
export function detachBrandStyle(style: BrandStyle | (BrandStyle & Stored) | null | undefined): BrandStyle | undefined {
  if (!style) return undefined;
  try {
    const plain = 'toJSON' in style && typeof style.toJSON === 'function' ? style.toJSON() : style;
    return {
      ...plain,
      light: plain.light ? { ...plain.light } : undefined,
      dark: plain.dark ? { ...plain.dark } : undefined,
    };
  } catch (cause) {
    const log = logger('detachBrandStyle');
    if (cause instanceof Error && cause.message.includes('invalidated or deleted')) {
      log.debug('Stored brand style was invalidated during the render');
    } else {
      log.warn('Unexpected error detaching brand style; treating as absent this frame', {}, cause);
    }
    return undefined;
  }
}

function isKeyOf<Table extends object>(table: Table, key: string): key is keyof Table & string {
  return Object.hasOwn(table, key);
}
