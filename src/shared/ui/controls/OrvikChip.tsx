/**
 * A small choice, such as a filter: an outlined pill or bare text, with an icon, a label and a tip.
 *
 * One style serves for the pill and what stands in it, so that a caller can make the label of a
 * chosen chip bold.
 */
import { memo, type ReactNode } from 'react';
import { Pressable, type PressableProps, type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { feel } from '@/core/events/feel';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { toReadablePair } from '@/shared/ui/theme/colors';
import { type ControlColor, readableOnTheme, resolveColorVariant } from '@/shared/ui/theme/roles';
import { separateTextAndViewStyles } from '@/shared/ui/theme/styleParts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';

interface OrvikChipProps extends Omit<PressableProps, 'onPress' | 'style' | 'children' | 'disabled'> {
  readonly label?: string;
  /** A second, shorter text. */
  readonly tip?: string;
  readonly tipStyle?: StyleProp<TextStyle>;
  readonly icon?: Pick<IconDescription, 'name' | 'type' | 'position' | 'style'>;
  readonly color?: ControlColor;
  readonly selected?: boolean;
  readonly onPress: () => void;
  readonly disabled?: boolean;
  /** Shows only the icon until the chip is chosen. */
  readonly compact?: boolean;
  readonly textSize?: FontSizeKey;
  readonly variant?: 'pill' | 'text';
  readonly style?: StyleProp<TextStyle>;
  readonly selectedStyle?: StyleProp<TextStyle>;
  readonly disabledStyle?: StyleProp<TextStyle>;
  readonly children?: ReactNode;
}

/** For fingers, which need more than the height of a line. */
const REACH = { pill: { top: 6, bottom: 6 }, text: { top: 12, bottom: 12 } };

export const OrvikChip = memo(function OrvikChip({
  label,
  tip,
  tipStyle,
  icon,
  color = 'brand',
  selected = false,
  onPress,
  disabled = false,
  compact = true,
  textSize = 'caption2',
  variant = 'pill',
  style,
  selectedStyle,
  disabledStyle,
  children,
  ...rest
}: OrvikChipProps) {
  const { colors, spacing, borderWidth } = useTheme();
  const { fill, onFill } = resolveColorVariant(colors, color);
  const isPill = variant === 'pill';
  const chosen = isPill ? toReadablePair(fill, onFill) : { fill: undefined, onFill: readableOnTheme(colors, fill) };

  const { viewStyle, textStyle } = separateTextAndViewStyles([
    styles.chip,
    isPill
      ? {
          paddingHorizontal: spacing.sm + spacing.xs,
          paddingVertical: spacing.xs,
          borderRadius: 99,
          borderWidth: borderWidth.xxs,
          borderColor: colors.neutral.level4,
        }
      : { marginHorizontal: spacing.sm },
    style,
    selected && [isPill && { backgroundColor: chosen.fill, borderColor: chosen.fill }, selectedStyle],
    disabled && [styles.disabled, disabledStyle],
  ]);
  const ownColor = typeof textStyle.color === 'string' ? textStyle.color : undefined;
  const ink = ownColor ?? (disabled ? 'disabled' : selected ? chosen.onFill : 'secondary');
  const isIconAlone = icon !== undefined && (!label || (compact && !selected));
  const glyph = icon ? (
    <OrvikIcon name={icon.name} type={icon.type} size={textSize} color={ink} style={[textStyle, icon.style]} />
  ) : null;
  const text = { size: textSize, color: ink, numberOfLines: 1 } as const;

  const press = () => {
    feel('impactLight');
    onPress();
  };
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={[label, tip].filter(Boolean).join(' ') || icon?.name}
      aria-checked={selected}
      hitSlop={REACH[variant]}
      {...rest}
      disabled={disabled}
      onPress={press}
      style={[viewStyle, { gap: spacing.xs }]}
    >
      {isIconAlone || icon?.position !== 'right' ? glyph : null}
      {!isIconAlone && label ? (
        <OrvikText {...text} style={textStyle}>
          {label}
        </OrvikText>
      ) : null}
      {!isIconAlone && tip ? (
        <OrvikText {...text} style={[textStyle, tipStyle]}>
          {tip}
        </OrvikText>
      ) : null}
      {!isIconAlone && icon?.position === 'right' ? glyph : null}
      {children}
    </Pressable>
  );
});
OrvikChip.displayName = 'OrvikChip';

const styles = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    flexShrink: 0,
    alignSelf: 'flex-start',
  },
  disabled: { opacity: 0.5 },
});
