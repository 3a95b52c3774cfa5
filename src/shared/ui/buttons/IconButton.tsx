import { memo } from 'react';
import { StyleSheet } from 'react-native';
import type { IconDescription } from '@/shared/ui/primitives/OrvikIcon';
import { BUTTON_SIZE_PRESETS, type ButtonSize, measure } from '@/shared/ui/theme/buttonSizes';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { OrvikButton, type OrvikButtonProps } from './OrvikButton';

export interface IconButtonProps extends Omit<OrvikButtonProps, 'icon' | 'size'> {
  readonly icon: IconDescription;
  /** The button has no other words. */
  readonly accessibilityLabel: string;
  /** A button size, or the diameter in points. */
  readonly size?: ButtonSize | number;
}

const HIT_SLOP = { top: 10, left: 10, bottom: 10, right: 10 };

/** A round button that shows only an icon. */
export const IconButton = memo(function IconButton({
  icon,
  variant = 'blur',
  size = 'md',
  style,
  ...rest
}: IconButtonProps) {
  const theme = useTheme();
  const diameter = typeof size === 'number' ? size : measure(theme.size, BUTTON_SIZE_PRESETS[size].minHeight);
  const iconSize = icon.size === undefined ? Math.round(diameter / 2) : measure(theme.fontSize, icon.size);
  return (
    <OrvikButton
      hitSlop={HIT_SLOP}
      {...rest}
      variant={variant}
      icon={{ ...icon, size: iconSize }}
      style={[
        {
          width: diameter,
          height: diameter,
          minWidth: diameter,
          minHeight: diameter,
          borderRadius: diameter / 2,
        },
        styles.round,
        variant === 'solid' ? undefined : styles.seeThrough,
        style,
      ]}
    />
  );
});
IconButton.displayName = 'OrvikIconButton';

const styles = StyleSheet.create({
  round: { padding: 0, paddingVertical: 0, paddingHorizontal: 0, overflow: 'hidden' },
  seeThrough: { backgroundColor: 'transparent' },
});
