/**
 * One glyph of the app's own icon font or of Material Icons, sized and coloured like text.
 *
 * A widget from the server may name a glyph that this version does not have: nothing is drawn.
 */
import createIconSet from '@expo/vector-icons/createIconSet';
import MaterialIcons from '@expo/vector-icons/MaterialIcons';
import { memo } from 'react';
import { StyleSheet, type TextProps } from 'react-native';
import { FONTS } from '@/shared/ui/theme/fontFiles';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { type ColorName, resolveTextColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';
import { TESVO_GLYPHMAP, TESVO_NAMES } from './glyphs';

const TesvoIcons = createIconSet(TESVO_GLYPHMAP, 'tesvo', FONTS.TESVO);

/** Each icon loads the font by itself, too, but shows only then. */
export const loadIcons = (): Promise<void> => TesvoIcons.loadFont().catch(() => undefined);

/** A glyph says something only where it stands alone, and then its owner gives it words: its own name is none. */
const NAMED = { accessible: true, accessibilityRole: 'image' } as const;
const DECORATION = { accessible: false, 'aria-hidden': true } as const;

/** Material glyphs leave more air around them; this makes both sets look the same size. */
const MATERIAL_SCALE = 1.25;
const UNKNOWN_TOKEN_SIZE = 16;

export type IconType = 'tesvo' | 'material' | (string & {});

export interface OrvikIconProps extends Omit<TextProps, 'children'> {
  readonly name: string;
  readonly type?: IconType;
  readonly size?: FontSizeKey | number;
  readonly color?: ColorName;
}

/** What buttons and dialogs take to draw an icon of their own. */
export interface IconDescription extends Pick<OrvikIconProps, 'name' | 'type' | 'size' | 'color' | 'style'> {
  readonly position?: 'left' | 'right';
}

export const OrvikIcon = memo(function OrvikIcon({
  name,
  type = 'tesvo',
  size = 'body1',
  color,
  allowFontScaling = true,
  maxFontSizeMultiplier,
  style,
  ...rest
}: OrvikIconProps) {
  const theme = useTheme();
  const points = typeof size === 'number' ? size : (theme.fontSize[size] ?? UNKNOWN_TOKEN_SIZE);
  const scaled = points * (allowFontScaling ? getFontScale(undefined, maxFontSizeMultiplier ?? undefined) : 1);
  const ownColor = StyleSheet.flatten(style)?.color;

  const shared = {
    ...(rest.accessibilityLabel ? NAMED : DECORATION),
    testID: `icon-${type}-${name}`,
    ...rest,
    color: ownColor ?? resolveTextColor(theme.colors, color),
    allowFontScaling: false,
    style,
  } as const;

  if (type === 'tesvo') return <TesvoIcons {...shared} name={glyphOf(TESVO_GLYPHMAP, name)} size={scaled} />;
  return <MaterialIcons {...shared} name={materialOf(name)} size={scaled * MATERIAL_SCALE} />;
});
OrvikIcon.displayName = 'OrvikIcon';

function glyphOf<Name extends string>(glyphs: Readonly<Record<Name, unknown>>, name: string): Name | undefined {
  return Object.hasOwn(glyphs, name) ? (name as Name) : undefined;
}

/** Stored widgets and this app's screens write Material names with underscores, the set with hyphens. */
const materialOf = (name: string) => glyphOf(MaterialIcons.glyphMap, name.replaceAll('_', '-'));

export const hasIcon = (name: string, type: IconType = 'tesvo'): boolean =>
  (type === 'tesvo' ? glyphOf(TESVO_GLYPHMAP, name) : materialOf(name)) !== undefined;

export const getIconNames = (type: IconType): readonly string[] =>
  type === 'tesvo' ? TESVO_NAMES : Object.keys(MaterialIcons.glyphMap);
