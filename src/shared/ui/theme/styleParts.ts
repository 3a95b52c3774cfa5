/** Styles that components hand on: maps of named parts, and text and box properties in one. */
import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';

type Parts = Readonly<Partial<Record<string, StyleProp<TextStyle>>>>;

/** What only a text understands; everything else belongs to the box around it. */
const TEXT_PROPERTIES: ReadonlySet<string> = new Set<keyof TextStyle>([
  'color',
  'fontFamily',
  'fontSize',
  'fontStyle',
  'fontVariant',
  'fontWeight',
  'includeFontPadding',
  'letterSpacing',
  'lineHeight',
  'textAlign',
  'textAlignVertical',
  'textDecorationColor',
  'textDecorationLine',
  'textDecorationStyle',
  'textShadowColor',
  'textShadowOffset',
  'textShadowRadius',
  'textTransform',
  'userSelect',
  'verticalAlign',
  'writingDirection',
]);

export function separateTextAndViewStyles(style: StyleProp<TextStyle>): {
  readonly viewStyle: ViewStyle;
  readonly textStyle: TextStyle;
} {
  const properties = Object.entries(StyleSheet.flatten(style) ?? {});
  const pick = (isForText: boolean) =>
    Object.fromEntries(properties.filter(([name]) => TEXT_PROPERTIES.has(name) === isForText));
  return { viewStyle: pick(false), textStyle: pick(true) };
}

/** One map of both; under a key that both have, the second is laid over the first. */
export function mergeStyles<First extends Parts, Second extends Parts>(
  first: First | null | undefined,
  second: Second | null | undefined,
): Parts & Partial<First & Second> {
  const merged: Partial<Record<string, StyleProp<TextStyle>>> = { ...first };
  for (const [part, style] of Object.entries(second ?? {})) {
    const below = merged[part];
    merged[part] = below && style ? [below, style] : (style ?? below);
  }
  return merged as Parts & Partial<First & Second>;
}
