/**
 * The app's push button: a pill with an icon, a title, a subtitle and anything else, coloured
 * by a role of the theme. Presses pass the tap guard, and a finger on it is felt.
 */
import { memo, type ReactNode, type Ref, useCallback, useMemo } from 'react';
import {
  type GestureResponderEvent,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  TouchableOpacity,
  type TouchableOpacityProps,
  View,
  type ViewStyle,
} from 'react-native';
import { feel } from '@/core/events/feel';
import { BlurView } from '@/platform/blur';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { type LoadingSize, OrvikLoading, type OrvikLoadingProps } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { type TapGuardOptions, useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { BUTTON_SIZE_PRESETS, type ButtonSize, measure } from '@/shared/ui/theme/buttonSizes';
import { applyOpacity, getContrastColor, isTransparent } from '@/shared/ui/theme/colors';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { DEFAULT_BLUR_AMOUNT, FIXED_POSITION, FLEX_ROW_CENTER, getElementBlurType } from '@/shared/ui/theme/layout';
import type { ControlColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Theme } from '@/shared/ui/theme/theme';
import {
  applyDisabledColors,
  type ButtonColors,
  type ButtonVariant,
  determineButtonColors,
  toReadableColors,
} from './buttonColors';

interface BlurConfig {
  readonly background?: string;
  readonly blurType?: string;
  readonly blurAmount?: number;
}

export interface OrvikButtonProps
  extends Omit<TouchableOpacityProps, 'children' | 'onPress' | 'style'>,
    Omit<TapGuardOptions, 'disabled'> {
  readonly variant?: ButtonVariant;
  readonly size?: ButtonSize;
  readonly color?: ControlColor;
  readonly title?: string;
  readonly subtitle?: string;
  readonly icon?: IconDescription;
  readonly children?: ReactNode;
  readonly titleStyle?: StyleProp<TextStyle>;
  readonly subtitleStyle?: StyleProp<TextStyle>;
  readonly textContainerStyle?: StyleProp<ViewStyle>;
  readonly style?: StyleProp<ViewStyle>;
  /** Keeps the normal colours while disabled. */
  readonly disableAutoDisabledStyle?: boolean;
  /** Given, also empty, the button shows a progress ring and takes no presses. */
  readonly loading?: Partial<OrvikLoadingProps> | null;
  /** Resolves when the work is done: until then further presses are ignored. */
  readonly onPress?: (event: GestureResponderEvent) => unknown;
  /** Quick taps in succession all count. */
  readonly allowConcurrent?: boolean;
  readonly blurConfig?: BlurConfig;
  readonly ref?: Ref<View>;
}

const INDICATOR_SIZE: Readonly<Record<ButtonSize, LoadingSize>> = {
  xxs: 'xxs',
  xs: 'xxs',
  sm: 'xxs',
  md: 'xs',
  lg: 'xs',
  xl: 'sm',
  xxl: 'sm',
};

/** Two lines must fit the least height of their button. */
const LINE_HEIGHT = 1.2;
/** Against its full size, of a title that has too little room. */
const LEAST_SIZE = 0.6;

export const OrvikButton = memo(function OrvikButton({
  variant = 'solid',
  size = 'md',
  color = 'brand',
  title,
  subtitle,
  icon,
  children,
  titleStyle,
  subtitleStyle,
  textContainerStyle,
  style,
  disabled,
  disableAutoDisabledStyle = false,
  loading,
  onPress,
  allowConcurrent = false,
  throttleMode = 'global',
  throttleMs,
  bypassThrottle = false,
  blurConfig,
  onPressIn,
  onLongPress,
  ref,
  ...touchableProps
}: OrvikButtonProps) {
  const theme = useTheme();
  const preset = BUTTON_SIZE_PRESETS[size];
  const isDisabled = disabled === true;
  const isLoading = loading !== undefined && loading !== null;
  const ownStyle = StyleSheet.flatten(style) ?? {};
  const ownTitle = StyleSheet.flatten(titleStyle) ?? {};
  const ownSubtitle = StyleSheet.flatten(subtitleStyle) ?? {};

  const look = useMemo(
    () => toReadableColors(theme, determineButtonColors(theme, variant, color)),
    [theme, variant, color],
  );
  const isFaded = isDisabled && !disableAutoDisabledStyle;
  const colors = resolveColors(look, ownStyle, ownTitle, isFaded, theme.mode === 'dark');
  const handlePress = useGuardedCallback(onPress, {
    throttleMode: allowConcurrent ? 'none' : throttleMode,
    throttleMs,
    bypassThrottle,
    disabled: (isDisabled && !allowConcurrent) || isLoading,
  });
  const handlePressIn = useCallback(
    (event: GestureResponderEvent) => {
      if (!isDisabled && !isLoading) feel('selection');
      onPressIn?.(event);
    },
    [isDisabled, isLoading, onPressIn],
  );

  const minHeight = measure(theme.size, preset.minHeight);
  // Small buttons look small, but are as easy to hit as the others.
  const reach = Math.max(0, Math.ceil((theme.size.minHeight - minHeight) / 2));
  const isGlow = variant === 'glow';
  const covered = isLoading ? styles.covered : undefined;

  const iconSize = icon ? resolveIconSize(theme, icon, measure(theme.fontSize, preset.icon)) : 0;
  const glowDiameter = isGlow && icon ? iconSize * 1.5 : 0;
  const iconView = icon ? (
    <ButtonIcon
      icon={icon}
      size={iconSize}
      color={colors.icon}
      glowDiameter={glowDiameter}
      glowColor={colors.text}
      isColumn={ownStyle.flexDirection?.startsWith('column') ?? false}
      style={covered}
    />
  ) : null;
  const hasText = Boolean(title || subtitle || children);
  const fontScale = getFontScale();
  const lineHeight = LINE_HEIGHT * fontScale;
  // For people who read large letters, too, rather small ones than a cut word.
  const leastScale = LEAST_SIZE / fontScale;
  const titleSize = ownTitle.fontSize ?? measure(theme.fontSize, preset.title);
  const subtitleSize = ownSubtitle.fontSize ?? measure(theme.fontSize, preset.subtitle);

  return (
    <TouchableOpacity
      accessibilityRole="button"
      // With a subtitle the name is all that is read on it.
      accessibilityLabel={subtitle ? undefined : title}
      accessibilityState={{ disabled: isDisabled }}
      aria-busy={isLoading}
      hitSlop={{ top: reach, bottom: reach }}
      {...touchableProps}
      ref={ref}
      disabled={isDisabled}
      // While loading the button is busy, not disabled: the touchable stays on and has nothing to do.
      activeOpacity={isLoading ? 1 : touchableProps.activeOpacity}
      onLongPress={isLoading ? undefined : onLongPress}
      onPress={handlePress}
      onPressIn={handlePressIn}
      style={[
        FLEX_ROW_CENTER,
        {
          gap: theme.spacing.xs,
          minWidth: theme.size.minHeight,
          minHeight,
          paddingVertical: glowDiameter
            ? Math.round(glowDiameter * 0.3)
            : measure(theme.spacing, preset.paddingVertical),
          paddingHorizontal: glowDiameter
            ? Math.round(glowDiameter * 0.4)
            : measure(theme.spacing, preset.paddingHorizontal),
          backgroundColor: colors.background,
          borderColor: colors.border,
          borderWidth: variant === 'blur' ? 0 : isGlow ? 2 : theme.borderWidth.xxs,
          borderRadius: theme.size.m120,
          overflow: isGlow ? 'visible' : 'hidden',
          // The browser's own ring is black, and can't be told from the edge of a dark button.
          outlineColor: theme.colors.text.primary,
          // Glass has no edge, and a header's button can stand where its sheet ends.
          outlineOffset: variant === 'blur' ? -2 : 4,
        },
        isGlow && styles.raised,
        style,
      ]}
    >
      {variant === 'blur' ? (
        <BlurLayer theme={theme} config={blurConfig} borderRadius={ownStyle.borderRadius ?? theme.size.m120} />
      ) : null}
      {icon?.position === 'right' ? null : iconView}
      {hasText ? (
        <View style={[styles.column, textContainerStyle]}>
          {title ? (
            <OrvikText
              size={titleSize}
              weight="bold"
              color={colors.text}
              selectable={false}
              numberOfLines={theme.isNarrow ? 2 : 1}
              adjustsFontSizeToFit
              minimumFontScale={leastScale}
              style={[
                styles.label,
                { lineHeight: titleSize * lineHeight },
                titleStyle,
                { color: colors.text },
                covered,
              ]}
            >
              {title}
            </OrvikText>
          ) : null}
          {subtitle ? (
            <OrvikText
              size={subtitleSize}
              color={colors.text}
              selectable={false}
              numberOfLines={1}
              adjustsFontSizeToFit
              minimumFontScale={leastScale}
              style={[
                styles.label,
                { lineHeight: subtitleSize * lineHeight, marginTop: theme.spacing.xxs },
                subtitleStyle,
                covered,
              ]}
            >
              {subtitle}
            </OrvikText>
          ) : null}
          {children}
        </View>
      ) : null}
      {icon?.position === 'right' ? iconView : null}
      {isLoading ? (
        <OrvikLoading
          size={INDICATOR_SIZE[size]}
          color={colors.text}
          successColor={colors.text}
          failedColor={colors.text}
          {...loading}
          textStyle={[{ marginLeft: theme.spacing.sm, marginTop: 0 }, loading.textStyle]}
          style={[loading.style, FIXED_POSITION, FLEX_ROW_CENTER]}
        />
      ) : null}
    </TouchableOpacity>
  );
});
OrvikButton.displayName = 'OrvikButton';

/** The caller's own colours win; a text without one must still be seen on the caller's background. */
function resolveColors(
  look: ButtonColors,
  { backgroundColor, borderColor }: ViewStyle,
  { color: titleColor }: TextStyle,
  isFaded: boolean,
  isDark: boolean,
): ButtonColors & { readonly icon: string } {
  const background = typeof backgroundColor === 'string' ? backgroundColor : undefined;
  const ownText = typeof titleColor === 'string' ? titleColor : undefined;
  const colors: ButtonColors = {
    background: background ?? look.background,
    border: typeof borderColor === 'string' ? borderColor : look.border,
    text: ownText ?? (background && !isTransparent(background) ? getContrastColor(background) : look.text),
  };
  const shown = isFaded ? applyDisabledColors(colors, isDark) : colors;
  return { ...shown, icon: ownText ?? shown.text };
}

function resolveIconSize(theme: Theme, icon: IconDescription, preset: number): number {
  const ownSize = StyleSheet.flatten(icon.style)?.fontSize;
  return ownSize ?? (icon.size === undefined ? preset : measure(theme.fontSize, icon.size));
}

interface ButtonIconProps {
  readonly icon: IconDescription;
  readonly size: number;
  readonly color: string;
  /** 0 without a glow. */
  readonly glowDiameter: number;
  readonly glowColor: string;
  readonly isColumn: boolean;
  readonly style?: ViewStyle;
}

function ButtonIcon({ icon, size, color, glowDiameter, glowColor, isColumn, style }: ButtonIconProps) {
  const { name, type } = icon;
  const ownColor = StyleSheet.flatten(icon.style)?.color;
  const glyph = (
    <OrvikIcon
      name={name}
      type={type}
      size={size}
      color={typeof ownColor === 'string' ? ownColor : (icon.color ?? color)}
      allowFontScaling={false}
      style={glowDiameter ? undefined : [styles.label, icon.style]}
    />
  );
  if (!glowDiameter) return <View style={style}>{glyph}</View>;
  return (
    <View
      style={[
        FLEX_ROW_CENTER,
        {
          width: glowDiameter,
          height: glowDiameter,
          borderRadius: glowDiameter / 2,
          backgroundColor: applyOpacity(glowColor, 0.3),
          marginRight: isColumn ? 0 : glowDiameter * 0.2,
          marginLeft: isColumn ? 0 : glowDiameter * -0.1,
        },
        style,
      ]}
    >
      {glyph}
    </View>
  );
}

interface BlurLayerProps extends Pick<ViewStyle, 'borderRadius'> {
  readonly theme: Theme;
  readonly config?: BlurConfig;
}

function BlurLayer({ theme, config, borderRadius }: BlurLayerProps) {
  const { neutral } = theme.colors;
  const tint =
    config?.background ??
    (theme.mode === 'dark' ? applyOpacity(neutral.level4, 0.4) : applyOpacity(neutral.level6, 0.1));
  return (
    <View pointerEvents="none" style={[FIXED_POSITION, styles.behind, { backgroundColor: tint, borderRadius }]}>
      <BlurView
        blurType={config?.blurType ?? getElementBlurType(theme.mode)}
        blurAmount={config?.blurAmount ?? DEFAULT_BLUR_AMOUNT}
        solidColor={tint}
        style={FIXED_POSITION}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  column: { alignItems: 'center', flexShrink: 1 },
  label: { textAlign: 'center' },
  covered: { opacity: 0 },
  raised: { elevation: 4 },
  // Under the ring of the keyboard's focus, which browsers draw over the button's own ground alone.
  behind: { zIndex: -1 },
});
