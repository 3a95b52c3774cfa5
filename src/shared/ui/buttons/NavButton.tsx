import { memo } from 'react';
import { measure } from '@/shared/ui/theme/buttonSizes';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { IconButton } from './IconButton';
import { OrvikButton, type OrvikButtonProps } from './OrvikButton';

export type NavButtonProps = OrvikButtonProps;

/** The thumb comes from below and from the middle of the screen. */
const HIT_SLOP = { top: 5, left: 5, bottom: 10, right: 10 };
const SIDE_PADDING = 10;
const ICON_SIDE_PADDING = 4;

function sidePaddings(icon: OrvikButtonProps['icon']): { paddingLeft: number; paddingRight: number } {
  if (!icon) return { paddingLeft: SIDE_PADDING, paddingRight: SIDE_PADDING };
  return icon.position === 'right'
    ? { paddingLeft: 0, paddingRight: ICON_SIDE_PADDING }
    : { paddingLeft: ICON_SIDE_PADDING, paddingRight: 0 };
}

/** A button in a screen's header: a round one for an icon alone, else a plain title. */
export const NavButton = memo(function NavButton({
  icon,
  title,
  variant,
  style,
  titleStyle,
  accessibilityLabel,
  ...rest
}: NavButtonProps) {
  const theme = useTheme();
  const side = measure(theme.size, 'navButton');
  if (icon && !title) {
    return (
      <IconButton
        accessibilityLabel={accessibilityLabel ?? ''}
        hitSlop={HIT_SLOP}
        size={side}
        {...rest}
        icon={icon}
        variant={variant ?? 'blur'}
        style={style}
      />
    );
  }
  return (
    <OrvikButton
      accessibilityLabel={accessibilityLabel ?? title}
      size="sm"
      {...rest}
      icon={icon}
      title={title}
      variant={variant ?? 'clear'}
      titleStyle={[{ fontSize: side * 0.45 }, titleStyle]}
      style={[{ minWidth: side, height: side, paddingVertical: 0, ...sidePaddings(icon) }, style]}
    />
  );
});
NavButton.displayName = 'NavButton';
