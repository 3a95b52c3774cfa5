/** Text that brands write as HTML (terms, descriptions), as native text in the app's own type. */
import type { MixedStyleDeclaration, RenderHTMLProps } from '@native-html/render';
import { useCallback, useMemo } from 'react';
import { LateLibrary, useLibrary } from '@/core/util/lateLibrary';
import { fonts } from '@/platform/fonts';
import { useWindowSize } from '@/platform/windowSize';
import { readableOnTheme } from '@/shared/ui/theme/roles';
import { useBrandMasterId, useTheme, useThemeSelector } from '@/shared/ui/theme/ThemeProvider';
import { FONT_FAMILY, type Theme } from '@/shared/ui/theme/theme';
import { OrvikText } from '../primitives/OrvikText';
import { followLink, type LinkRouting } from './linkRouting';

type TagStyles = Readonly<Record<string, MixedStyleDeclaration>>;

interface HtmlViewProps extends Omit<LinkRouting, 'brandMasterId'> {
  readonly html: string;
  /** The window's when absent. */
  readonly width?: number;
  readonly baseStyle?: MixedStyleDeclaration;
  /** Each entry replaces the usual one of its tag. */
  readonly tagsStyles?: TagStyles;
  /** The base style's font size when absent. */
  readonly emSize?: number;
  readonly allowFontScaling?: boolean;
  readonly maxFontSizeMultiplier?: number;
  /** Anything else that the renderer knows; wins over everything here. */
  readonly renderHTMLProps?: Partial<RenderHTMLProps>;
}

const FAMILY = fonts.styleName(FONT_FAMILY);

/** A tenth of what the wallet would wait for, and only small print needs it. */
const renderer = new LateLibrary(() => import('@native-html/render'));

const withoutTags = (html: string): string => html.replace(/<[^>]*>/g, ' ').trim();

const getBaseStyle = ({ fontSize, colors }: Theme) => ({
  fontFamily: FAMILY,
  fontSize: fontSize.body1,
  color: colors.text.primary,
});

function getTagStyles({ fontSize, spacing, colors }: Theme): TagStyles {
  const heading = (size: number, below: number): MixedStyleDeclaration => ({
    fontWeight: 'bold',
    fontSize: size,
    marginTop: 0,
    marginBottom: below,
  });
  const linkColor = readableOnTheme(colors, colors.primary.main);
  return {
    ul: { paddingLeft: 0, marginTop: 0, marginBottom: '0.5em', marginLeft: '0.5em' },
    ol: { marginTop: 0, marginBottom: '0.5em' },
    li: { paddingLeft: '0.5em', marginTop: -2, marginBottom: '0.5em', textAlign: 'left', opacity: 0.8 },
    h1: heading(fontSize.heading2, spacing.md),
    h2: heading(fontSize.title1, spacing.md),
    h3: heading(fontSize.body2, spacing.sm),
    h4: heading(fontSize.body1, spacing.sm),
    p: { marginTop: 0, marginBottom: spacing.sm },
    // Underlined as well: in the middle of a text a colour alone is easily missed.
    a: { color: linkColor, textDecorationColor: linkColor, textDecorationLine: 'underline' },
  };
}

export function HtmlView({
  html,
  width,
  baseStyle,
  tagsStyles,
  emSize,
  allowFontScaling = true,
  maxFontSizeMultiplier = 1.3,
  linkBehavior,
  presentationStyle,
  renderHTMLProps,
}: HtmlViewProps) {
  const library = useLibrary(renderer);
  const theme = useTheme();
  const window = useWindowSize();
  const brandMasterId = useBrandMasterId() ?? undefined;
  const usualBase = useThemeSelector(getBaseStyle);
  const usualTags = useThemeSelector(getTagStyles);

  // The renderer reads the whole text again whenever one of these is another object.
  const source = useMemo(() => ({ html }), [html]);
  const base = useMemo(() => ({ ...usualBase, ...baseStyle }), [usualBase, baseStyle]);
  const tags = useMemo(() => ({ ...usualTags, ...tagsStyles }), [usualTags, tagsStyles]);
  const text = useMemo(() => ({ allowFontScaling, maxFontSizeMultiplier }), [allowFontScaling, maxFontSizeMultiplier]);
  const handlePress = useCallback(
    (_event: unknown, href: string) => void followLink(href, { linkBehavior, presentationStyle, brandMasterId }),
    [linkBehavior, presentationStyle, brandMasterId],
  );
  const renderers = useMemo(() => ({ a: { onPress: handlePress } }), [handlePress]);

  const systemFonts = useMemo(() => [...(library?.defaultSystemFonts ?? []), FONT_FAMILY, FAMILY], [library]);

  if (library === undefined) return null;
  if (!library) {
    const color = typeof base.color === 'string' ? base.color : undefined;
    return <OrvikText color={color}>{withoutTags(html)}</OrvikText>;
  }
  const { default: RenderHTML } = library;
  const baseSize = typeof base.fontSize === 'number' ? base.fontSize : 0;
  return (
    <RenderHTML
      source={source}
      contentWidth={width ?? window.width}
      baseStyle={base}
      tagsStyles={tags}
      emSize={emSize ?? (baseSize || theme.fontSize.body1)}
      systemFonts={systemFonts}
      defaultTextProps={text}
      renderersProps={renderers}
      {...renderHTMLProps}
    />
  );
}
