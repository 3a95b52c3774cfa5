/** A count or a short word in a pill, or a dot when there is nothing to say. */
import { memo, type ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { toReadablePair } from '@/shared/ui/theme/colors';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { type ControlColor, readableOnTheme, resolveColorVariant } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FontSizeKey, SizeKey, SpacingKey } from '@/shared/ui/theme/tokens';

interface BadgeMeasures {
  readonly diameter: SizeKey;
  readonly fontSize?: FontSizeKey;
  readonly inset: SpacingKey;
}

export type BadgeSize = 'xxs' | 'xs' | 'sm' | 'md' | 'lg' | 'xl' | 'xxl';

/** For layouts that keep room for a badge. */
export const BADGE_SIZE_MAP: Readonly<Record<BadgeSize, BadgeMeasures>> = {
  xxs: { diameter: 'm10', inset: 'xxs' },
  xs: { diameter: 'm18', fontSize: 'tiny2', inset: 'xxs' },
  sm: { diameter: 'm24', fontSize: 'caption1', inset: 'xs' },
  md: { diameter: 'm28', fontSize: 'caption2', inset: 'xs' },
  lg: { diameter: 'm36', fontSize: 'body2', inset: 'sm' },
  xl: { diameter: 'm48', fontSize: 'title1', inset: 'sm' },
  xxl: { diameter: 'm56', fontSize: 'heading1', inset: 'md' },
};

interface OrvikBadgeProps {
  readonly content?: ReactNode;
  readonly color?: ControlColor;
  readonly variant?: 'solid' | 'outline';
  readonly size?: BadgeSize;
  /** A ring in the page's colour keeps it apart from a picture, whose colour may be its own. */
  readonly isOnPicture?: boolean;
  readonly style?: StyleProp<ViewStyle>;
  readonly textStyle?: StyleProp<TextStyle>;
  readonly testID?: string;
}

export const OrvikBadge = memo(function OrvikBadge({
  content,
  color = 'error',
  variant = 'solid',
  size = 'md',
  isOnPicture = false,
  style,
  textStyle,
  testID,
}: OrvikBadgeProps) {
  const { colors, size: sizes, spacing, borderWidth } = useTheme();
  const measures = BADGE_SIZE_MAP[size];
  const diameter = sizes[measures.diameter];
  const isDot = content === undefined || content === null;
  const isOutline = variant === 'outline';
  const { fill, onFill, foreground } = resolveColorVariant(colors, color);
  const solid = toReadablePair(fill, onFill);
  return (
    <View
      testID={testID}
      style={[
        FLEX_ROW_CENTER,
        {
          height: diameter,
          minWidth: diameter,
          width: isDot ? diameter : undefined,
          paddingHorizontal: isDot ? 0 : spacing[measures.inset],
          borderRadius: diameter / 2,
          borderWidth: isOutline ? borderWidth.xxs : 0,
          borderColor: fill,
          backgroundColor: isOutline ? 'transparent' : solid.fill,
          overflow: 'hidden',
        },
        isOnPicture && { outlineStyle: 'solid', outlineWidth: borderWidth.md, outlineColor: colors.background.primary },
        style,
      ]}
    >
      {typeof content === 'string' || typeof content === 'number' ? (
        <OrvikText
          size={measures.fontSize}
          weight="bold"
          color={isOutline ? readableOnTheme(colors, foreground) : solid.onFill}
          numberOfLines={1}
          allowFontScaling={false}
          style={[{ textAlign: 'center' }, textStyle]}
        >
          {String(content)}
        </OrvikText>
      ) : (
        content
      )}
    </View>
  );
});
OrvikBadge.displayName = 'OrvikBadge';
