/**
 * The app's one text: a size, a colour role and a weight in the current theme.
 *
 * It applies the system's font scale itself, within bounds, so the platform never scales
 * again. A nested text sets only what it is given and takes the rest from the text around it.
 */
import { memo, type Ref, useState } from 'react';
import { StyleSheet, Text, type TextLayoutEvent, type TextProps, type TextStyle } from 'react-native';
import { MIN_FONT_SCALE } from '@/core/device/deviceFacts';
import { fonts } from '@/platform/fonts';
import { lineBreaks } from '@/platform/lineBreaks';
import { ShrinkingText } from '@/platform/shrinkingText';
import { measure } from '@/shared/ui/theme/buttonSizes';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { type ColorName, resolveTextColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FONT_FAMILY, type Theme } from '@/shared/ui/theme/theme';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';

export interface OrvikTextProps extends Omit<TextProps, 'maxFontSizeMultiplier' | 'minimumFontScale'> {
  readonly size?: FontSizeKey | number;
  readonly color?: ColorName;
  readonly weight?: TextStyle['fontWeight'];
  readonly fontFamily?: string;
  readonly nested?: boolean;
  readonly minimumFontScale?: number;
  readonly maxFontSizeMultiplier?: number;
  readonly ref?: Ref<Text>;
}

const DEFAULT_SIZE: FontSizeKey = 'body1';

/** Height of a line against its font size: what the drawn size of a shrunk text is told from. */
const LINE_HEIGHT_RATIO = { own: 1.36, other: 1.2 };
/** Of a capital letter: it tells where all lines are given the same height. Nearly every typeface has this one. */
const CAPITAL_RATIO = 0.72;

function isBoldBySize(size: OrvikTextProps['size']): boolean {
  return typeof size === 'string' && /^(display|heading)/.test(size);
}

/** The text attributes of a style, each from the caller's own style first. */
function resolveTextStyle(theme: Theme, props: OrvikTextProps, own: TextStyle, nested: boolean): TextStyle {
  const { size = nested ? undefined : DEFAULT_SIZE, color, weight, fontFamily } = props;
  const scale =
    props.allowFontScaling === false ? 1 : getFontScale(props.minimumFontScale, props.maxFontSizeMultiplier);
  const points = own.fontSize ?? (size === undefined ? undefined : measure(theme.fontSize, size));
  const family = own.fontFamily ?? fontFamily ?? (nested ? undefined : theme.fontFamily);

  const style: TextStyle = {};
  if (family) style.fontFamily = fonts.styleName(family);
  const fontWeight = own.fontWeight ?? weight ?? (isBoldBySize(size) ? 'bold' : undefined);
  if (fontWeight !== undefined) style.fontWeight = fontWeight;
  if (own.color ?? (color || !nested)) style.color = own.color ?? resolveTextColor(theme.colors, color);
  if (points !== undefined) style.fontSize = points * scale;
  return style;
}

const breaksOf = ({ textAlign }: TextStyle, numberOfLines?: number) =>
  textAlign === 'center' && numberOfLines !== 1 ? lineBreaks.even : lineBreaks.usual;

function SimpleText(props: OrvikTextProps) {
  const { size, color, weight, fontFamily, nested = false, style, ...rest } = props;
  const { minimumFontScale, maxFontSizeMultiplier, children = '', ...platformProps } = rest;
  const own = StyleSheet.flatten(style) ?? {};
  const { color: _color, fontSize, fontWeight, fontFamily: _family, ...layout } = own;
  const breaks = breaksOf(own, rest.numberOfLines);
  return (
    <Text
      accessibilityRole="text"
      testID="text-component"
      {...breaks}
      {...platformProps}
      allowFontScaling={false}
      style={[styles.text, breaks.style, resolveTextStyle(useTheme(), props, own, nested), layout]}
    >
      {children}
    </Text>
  );
}

/** So much smaller is tried next where a word has no room. */
const NEXT_SIZE = 0.92;

/** A line ends within a word, which is too long for it. */
const cutsWord = (lines: readonly { readonly text?: string }[]): boolean =>
  lines.some(({ text = '' }, index) => /[a-z]$/i.test(text) && /^[a-z]/i.test(lines[index + 1]?.text ?? ''));

/**
 * Shrinks to its lines and its longest word, but not below a share of its size: the platform shrinks
 * without a floor and cuts words, so the first line tells the size it chose, and one that is
 * too small, or too big for a word, is replaced.
 */
function FittingText({ onTextLayout, ...props }: OrvikTextProps) {
  const { size, color, weight, fontFamily, nested, style, ...rest } = props;
  const { minimumFontScale = MIN_FONT_SCALE, maxFontSizeMultiplier, children = '', ...platformProps } = rest;
  const theme = useTheme();
  const own = StyleSheet.flatten(style) ?? {};
  const resolved = resolveTextStyle(theme, props, own, false);
  const fullSize = resolved.fontSize ?? theme.fontSize[DEFAULT_SIZE];
  const leastSize = fullSize * minimumFontScale;

  const [pinned, setPinned] = useState<{ readonly fullSize: number; readonly size: number } | null>(null);
  const pinnedSize = pinned?.fullSize === fullSize ? pinned.size : undefined;
  const isPinned = pinnedSize !== undefined;
  const breaks = breaksOf(own, rest.numberOfLines);

  const handleLayout = (event: TextLayoutEvent) => {
    const { lines } = event.nativeEvent;
    if (lines[0]) {
      const family = own.fontFamily ?? fontFamily ?? theme.fontFamily;
      const ratio = family === FONT_FAMILY ? LINE_HEIGHT_RATIO.own : LINE_HEIGHT_RATIO.other;
      const told = own.lineHeight ? lines[0].capHeight / CAPITAL_RATIO : lines[0].height / ratio;
      const drawnSize = pinnedSize ?? told;
      const size = Math.max(leastSize, cutsWord(lines) ? drawnSize * NEXT_SIZE : drawnSize);
      const isTooSmall = drawnSize < leastSize - 0.5;
      if (isTooSmall || size < drawnSize) setPinned({ fullSize, size });
    }
    onTextLayout?.(event);
  };

  return (
    <ShrinkingText
      accessibilityRole="text"
      testID="text-component"
      {...breaks}
      {...platformProps}
      allowFontScaling={false}
      adjustsFontSizeToFit={!isPinned}
      minimumFontScale={minimumFontScale}
      onTextLayout={handleLayout}
      style={[styles.text, breaks.style, own, resolved, { fontSize: pinnedSize ?? fullSize }]}
    >
      {children}
    </ShrinkingText>
  );
}

export const OrvikText = memo(function OrvikText({ adjustsFontSizeToFit, ...props }: OrvikTextProps) {
  if (adjustsFontSizeToFit && props.numberOfLines) return <FittingText {...props} />;
  return <SimpleText {...props} adjustsFontSizeToFit={adjustsFontSizeToFit} />;
});
OrvikText.displayName = 'OrvikText';

const styles = StyleSheet.create({
  text: { includeFontPadding: false },
});
