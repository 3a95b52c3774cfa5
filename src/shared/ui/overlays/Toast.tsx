/** A short message: a pill near an edge or in the middle, or a banner across the top. */

import { useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { spokenBy } from '@/core/util/text';
import { GlassSurface } from '@/shared/ui/dialogs/GlassSurface';
import { hasTopBar } from '@/shared/ui/headers/topBars';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { Speaker } from '@/shared/ui/primitives/Speaker';
import { toReadablePair } from '@/shared/ui/theme/colors';
import { FLEX_ROW_CENTER, isLightBlurType } from '@/shared/ui/theme/layout';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { THEMES, type Theme } from '@/shared/ui/theme/theme';
import { type ToastIcon, ToastPosition, type ToastProps, ToastVariant } from './overlayManager';
import { useAutoClose } from './useAutoClose';

const DURATION = 3000;
const TEXT_SIZE = 16;
const ICON_SCALE = 1.25;

interface DrawnToastProps extends ToastProps {
  /** Called when the time is up. */
  readonly onClose?: () => void;
}

export function Toast({
  message,
  speaker,
  type = '',
  variant = ToastVariant.SOLID,
  blurConfig,
  icon,
  isBusy = false,
  style,
  textStyle,
  position = ToastPosition.TOP_FULL_WIDTH,
  topOffset = 0,
  duration = DURATION,
  onClose,
}: DrawnToastProps) {
  const theme = useTheme();
  const { spacing } = theme;
  const insets = useSafeAreaInsets();
  useAutoClose(onClose, duration);

  const isBlurred = variant === ToastVariant.BLUR;
  const colors = isBlurred ? onGlass(theme, blurConfig?.blurType) : onColor(theme, type);
  const fontSize = StyleSheet.flatten(textStyle)?.fontSize ?? TEXT_SIZE;
  // Below the screen's bar, or between the buttons that stand alone in its corners.
  const [isBelowBar] = useState(hasTopBar);
  const top = isBelowBar
    ? { marginTop: (insets.top || spacing.md) + theme.size.headerBar + spacing.xxs + topOffset }
    : { marginTop: insets.top + spacing.md + topOffset, marginHorizontal: spacing.xl + theme.size.minHeight };
  const places: Readonly<Record<string, ViewStyle>> = {
    [ToastPosition.TOP]: top,
    [ToastPosition.BOTTOM]: { marginBottom: insets.bottom + spacing.md + topOffset },
    [ToastPosition.CENTER]: {},
  };
  const pill = places[position];
  // Round ends for one line, and corners for more.
  const borderRadius = theme.borderRadius.xl;
  // Glass over something of its own colour has no edge.
  const edge = isBlurred && { borderWidth: theme.borderWidth.xxs, borderColor: theme.colors.border.primary };

  return (
    <Announced
      words={spokenBy(speaker, message)}
      role="alert"
      style={[
        FLEX_ROW_CENTER,
        { paddingHorizontal: spacing.md, paddingVertical: spacing.sm, backgroundColor: colors.background },
        pill
          ? [styles.pill, edge, { marginHorizontal: spacing.lg, borderRadius }, shadowStyle(theme.shadow.primary), pill]
          : { alignSelf: 'stretch', paddingTop: insets.top + spacing.md },
        speaker && styles.spoken,
        style,
      ]}
    >
      {isBlurred ? <GlassSurface borderRadius={pill ? borderRadius : 0} {...blurConfig} /> : null}
      <Speaker name={speaker} style={{ paddingTop: 0, marginBottom: spacing.sm }} />
      {isBusy ? <OrvikLoading size={Math.round(fontSize * ICON_SCALE)} thickness={2} color={colors.text} /> : null}
      {icon ? <Icon icon={icon} size={Math.round(fontSize * ICON_SCALE)} textColor={colors.text} /> : null}
      <OrvikText
        size={TEXT_SIZE}
        color={colors.text}
        style={[styles.text, icon || isBusy ? { marginLeft: spacing.sm } : styles.centered, textStyle]}
      >
        {message}
      </OrvikText>
    </Announced>
  );
}

interface ToastColors {
  readonly text: string;
  readonly background?: string;
}

function onColor({ colors }: Theme, type: string): ToastColors {
  const { semantic } = colors;
  const role = Object.hasOwn(semantic, type) ? semantic[type as keyof typeof semantic] : semantic.info;
  const { fill, onFill } = toReadablePair(role.main, role.contrastText);
  return { text: onFill, background: fill };
}

const onGlass = ({ colors }: Theme, ownBlurType = ''): ToastColors => ({
  text: (isLightBlurType(ownBlurType) ? THEMES.light.colors : colors).text.primary,
});

interface IconProps {
  readonly icon: ToastIcon;
  readonly size: number;
  readonly textColor: string;
}

function Icon({ icon: { name, type, color, background }, size, textColor }: IconProps) {
  // The message says it all.
  const glyph = { name, type, accessible: false, 'aria-hidden': true, allowFontScaling: false };
  if (!background) return <OrvikIcon {...glyph} size={size} color={color ?? textColor} />;
  const diameter = size + 6;
  return (
    <View
      style={[
        FLEX_ROW_CENTER,
        { width: diameter, height: diameter, borderRadius: diameter / 2, backgroundColor: background },
      ]}
    >
      <OrvikIcon {...glyph} size={size - 2} color={color ?? '#ffffff'} />
    </View>
  );
}

const styles = StyleSheet.create({
  pill: { alignSelf: 'center' },
  spoken: { flexDirection: 'column' },
  text: { flexShrink: 1 },
  centered: { textAlign: 'center' },
});
