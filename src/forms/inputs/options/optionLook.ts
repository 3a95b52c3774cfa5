/** Where the parts of an option stand, and how large they are, in each of its three layouts. */
import type { TextStyle, ViewStyle } from 'react-native';
import type { IndicatorPosition, InputOption } from '@/forms/inputs/kit/inputConfigs';
import type { Theme } from '@/shared/ui/theme/theme';

/** Undefined for an option that shows none. */
export const pictureOf = ({ image }: InputOption): string | undefined =>
  typeof image === 'string' && image ? image : undefined;

export type ItemLayout = 'row' | 'column' | 'card';

interface OptionLook {
  readonly wrapper?: ViewStyle;
  readonly content: ViewStyle;
  readonly texts: ViewStyle;
  readonly textsAfterPicture?: ViewStyle;
  /** Keeps the tag's corner free. */
  readonly textsWithTag?: ViewStyle;
  readonly labels: ViewStyle;
  readonly text?: TextStyle;
  readonly tag?: ViewStyle;
}

export function optionLook(theme: Theme, layout: ItemLayout): OptionLook {
  const { spacing, size, colors, borderRadius, borderWidth } = theme;
  if (layout === 'card') {
    return {
      wrapper: {
        width: size.m120 + 2 * borderWidth.xxs,
        backgroundColor: colors.background.secondary,
        borderRadius: borderRadius.sm,
        borderWidth: borderWidth.xxs,
        borderColor: colors.neutral.level1,
      },
      content: { flexGrow: 1, alignItems: 'center' },
      texts: { flexGrow: 1, alignSelf: 'stretch', alignItems: 'flex-start', padding: spacing.md, gap: spacing.xxs },
      textsWithTag: { paddingBottom: size.m40 },
      labels: {},
      tag: { position: 'absolute', left: spacing.md, bottom: spacing.md },
    };
  }
  if (layout === 'column') {
    return {
      // Long names would push the next one out of the row.
      wrapper: { width: size.m120 },
      content: { alignItems: 'center', gap: spacing.xs },
      texts: { alignItems: 'center' },
      labels: { alignItems: 'center' },
      text: { textAlign: 'center' },
      tag: { position: 'absolute', top: spacing.sm, right: spacing.sm },
    };
  }
  return {
    wrapper: { maxWidth: '100%' },
    content: { flexDirection: 'row', alignItems: 'center', minHeight: size.minHeight },
    texts: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: spacing.sm },
    textsAfterPicture: { marginLeft: spacing.sm + spacing.xs },
    // A price goes below a name that would have less room than this.
    labels: { flexBasis: size.m96, minWidth: size.m96, flexShrink: 1, flexGrow: 1 },
  };
}

export function imageSizes({ size, borderRadius, borderWidth }: Theme, layout: ItemLayout) {
  if (layout === 'row') return { width: size.m48, height: size.m48, borderRadius: borderRadius.xs };
  if (layout === 'column') return { width: size.m96, height: size.m96, borderRadius: borderRadius.sm };
  const corner = borderRadius.sm - borderWidth.xxs;
  return { width: size.m120, height: size.m96, borderTopLeftRadius: corner, borderTopRightRadius: corner };
}

export function indicatorPlace({ spacing }: Theme, position: IndicatorPosition): ViewStyle | undefined {
  const overTop = { position: 'absolute', top: -spacing.xs, zIndex: 1 } as const;
  const places: Readonly<Record<IndicatorPosition, ViewStyle | undefined>> = {
    left: { marginRight: spacing.sm },
    right: { marginLeft: spacing.sm },
    leftCorner: { ...overTop, left: -spacing.xs },
    imageLeftCorner: { ...overTop, left: -spacing.xs },
    rightCorner: { ...overTop, right: -spacing.sm },
    imageRightCorner: { ...overTop, right: -spacing.sm },
    none: undefined,
  };
  return places[position];
}
