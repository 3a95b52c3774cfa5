/**
 * A button that is slid, as one tears off a voucher: the thumb is dragged to the right and, let go past
 * the threshold, runs on to the end and confirms. A tap sends it there, too, so whoever listens to it
 * asks before anything that cannot be undone.
 */
import { memo, type ReactNode, type Ref, useEffect, useImperativeHandle, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { interpolateColor, useAnimatedStyle } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { useEnterKey } from '@/platform/enterKey';
import { fonts } from '@/platform/fonts';
import { edge } from '@/platform/ownColors';
import { ShrinkingText } from '@/platform/shrinkingText';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { BUTTON_SIZE_PRESETS, type ButtonSize, measure } from '@/shared/ui/theme/buttonSizes';
import { adaptiveOpacityColor, blendWithBackground, getContrastColor, toReadablePair } from '@/shared/ui/theme/colors';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { type ControlColor, resolveColorVariant } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Theme } from '@/shared/ui/theme/theme';
import { type SlideSettings, THRESHOLD, useSlide } from './useSlide';

const log = logger('SlideButton');

export interface SlideButtonHandle {
  reset(): void;
}

interface ThumbStatus {
  readonly proceeding: boolean;
  readonly thumbColor: string;
  readonly finalTextColor: string;
  readonly thumbDiameter: number;
}

export interface SlideButtonProps extends SlideSettings {
  readonly size?: ButtonSize;
  readonly thumbSize?: number;
  readonly spacing?: number;
  readonly color?: ControlColor;
  readonly icon?: IconDescription;
  readonly title?: string;
  readonly subtitle?: string;
  readonly titleStyle?: StyleProp<TextStyle>;
  readonly subtitleStyle?: StyleProp<TextStyle>;
  readonly initialTextColor?: string;
  readonly finalTextColor?: string;
  readonly buttonTrackBgColor?: ControlColor;
  readonly progressBgColor?: ControlColor;
  readonly screenBgColor?: string;
  readonly style?: StyleProp<ViewStyle>;
  readonly renderThumbStatus?: (status: ThumbStatus) => ReactNode;
  readonly ref?: Ref<SlideButtonHandle>;
}

function resolveColors(theme: Theme, props: SlideButtonProps) {
  const { color = 'brand', screenBgColor: screen = theme.colors.background.primary } = props;
  const resolvePair = (role: ControlColor) => {
    const { fill, onFill, isCustom } = resolveColorVariant(theme.colors, role);
    return { ...toReadablePair(fill, onFill), isCustom };
  };
  const thumb = resolvePair(color);
  const progress = resolvePair(props.progressBgColor ?? color);
  const track = props.buttonTrackBgColor
    ? resolveColorVariant(theme.colors, props.buttonTrackBgColor).fill
    : adaptiveOpacityColor(thumb.fill, screen, theme.mode);
  const contrastOver = (surface: string) => getContrastColor(blendWithBackground(surface, screen));
  return {
    thumb: thumb.fill,
    arrow: thumb.onFill,
    track,
    progress: progress.fill,
    initialText: props.initialTextColor ?? contrastOver(track),
    finalText: props.finalTextColor ?? (progress.isCustom ? contrastOver(progress.fill) : progress.onFill),
  };
}

export const SlideButton = memo(function SlideButton(props: SlideButtonProps) {
  const { size = 'md', threshold = THRESHOLD, disabled = false, title, icon, style } = props;
  const { t } = useTranslation();
  const theme = useTheme();
  const colors = resolveColors(theme, props);
  const preset = BUTTON_SIZE_PRESETS[size];
  const thumbDiameter = props.thumbSize ?? measure(theme.size, preset.minHeight);
  const inset = props.spacing ?? theme.spacing.sm;
  const ownHeight = StyleSheet.flatten(style)?.height;
  const height = typeof ownHeight === 'number' && ownHeight !== 0 ? ownHeight : thumbDiameter + 2 * inset;
  const [width, setWidth] = useState(height);
  const travel = width - height;
  const iconSize = Math.round(height * 0.45);

  const { x, pressed, gesture, tap, isOpen, isProceeding, isBusy, press, slideBack } = useSlide(props, height, travel);
  useImperativeHandle(props.ref, () => ({ reset: slideBack }));
  const control = useEnterKey(isOpen ? press : undefined);

  useEffect(() => {
    if (!(threshold > 0 && threshold <= 1)) log.warn('threshold should be between 0 and 1', { threshold });
    if (width < thumbDiameter) log.warn('container width is smaller than thumb size', { width, thumbDiameter });
  }, [threshold, width, thumbDiameter]);

  const { thumb, initialText, finalText } = colors;

  const progressStyle = useAnimatedStyle(() => ({ width: x.value === 0 ? 0 : x.value + height }));
  const labelStyle = useAnimatedStyle(() => {
    // Once busy the whole track has the colour of the finished slide, and so the label has.
    const share = isBusy ? 1 : travel > 0 ? Math.min(1, x.value / (travel * threshold)) : 0;
    return { color: interpolateColor(share, [0, 1], [initialText, finalText]) };
  });
  const thumbStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: x.value }],
    backgroundColor: x.value !== 0 && !isProceeding ? thumb : 'transparent',
  }));
  const knobStyle = useAnimatedStyle(() => {
    const diameter = thumbDiameter + (height - thumbDiameter) * pressed.value;
    return { width: diameter, height: diameter, borderRadius: diameter / 2 };
  });

  const pill = { height, borderRadius: height / 2 };
  const iconView = icon ? (
    <OrvikIcon name={icon.name} type={icon.type} size={icon.size ?? iconSize} color={initialText} style={icon.style} />
  ) : null;

  return (
    // What lies around it scrolls on, also from here.
    <GestureDetector gesture={tap} touchAction="pan-y">
      <Animated.View
        ref={control}
        accessible
        accessibilityRole="button"
        accessibilityLabel={title || t('common.slide')}
        aria-busy={isBusy}
        aria-disabled={disabled}
        accessibilityActions={isOpen ? [{ name: 'activate' }] : undefined}
        onAccessibilityAction={isOpen ? press : undefined}
        onLayout={({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width)}
        testID={props.testID}
        style={[styles.container, style, pill, { backgroundColor: isBusy ? colors.progress : colors.track }]}
      >
        <Animated.View style={[styles.left, pill, { backgroundColor: colors.progress }, progressStyle]} />
        <View
          pointerEvents="none"
          style={[
            FLEX_ROW_CENTER,
            pill,
            styles.framed,
            { gap: theme.spacing.xs, paddingLeft: height, paddingRight: theme.isNarrow ? theme.spacing.lg : height },
          ]}
        >
          {icon?.position === 'right' ? null : iconView}
          <View style={styles.label}>
            <Label
              text={title}
              size={measure(theme.fontSize, preset.title)}
              style={props.titleStyle}
              colorStyle={labelStyle}
            />
            <Label
              text={props.subtitle}
              size={measure(theme.fontSize, preset.subtitle)}
              style={props.subtitleStyle}
              colorStyle={labelStyle}
            />
          </View>
          {icon?.position === 'right' ? iconView : null}
        </View>
        <GestureDetector gesture={gesture}>
          <Animated.View style={[styles.left, FLEX_ROW_CENTER, pill, { width: height }, thumbStyle]}>
            <Animated.View
              style={[FLEX_ROW_CENTER, { backgroundColor: isProceeding ? 'transparent' : thumb }, knobStyle]}
            >
              <ThumbContent
                render={props.renderThumbStatus}
                status={{
                  proceeding: isProceeding,
                  thumbColor: colors.arrow,
                  finalTextColor: finalText,
                  thumbDiameter,
                }}
                ringSize={thumbDiameter - inset}
                iconSize={iconSize}
              />
            </Animated.View>
          </Animated.View>
        </GestureDetector>
      </Animated.View>
    </GestureDetector>
  );
});
SlideButton.displayName = 'OrvikSlideButton';

interface LabelProps {
  readonly text?: string;
  readonly size: number;
  readonly style?: StyleProp<TextStyle>;
  readonly colorStyle: ReturnType<typeof useAnimatedStyle>;
}

const AnimatedText = Animated.createAnimatedComponent(ShrinkingText);

function Label({ text, size, style, colorStyle }: LabelProps) {
  const { fontFamily, isNarrow } = useTheme();
  const fontSize = (StyleSheet.flatten(style)?.fontSize ?? size) * getFontScale();
  if (!text) return null;
  return (
    <AnimatedText
      allowFontScaling={false}
      numberOfLines={isNarrow ? 2 : 1}
      adjustsFontSizeToFit
      minimumFontScale={0.6}
      style={[styles.labelText, { fontFamily: fonts.styleName(fontFamily) }, style, { fontSize }, colorStyle]}
    >
      {text}
    </AnimatedText>
  );
}

interface ThumbContentProps {
  readonly render?: (status: ThumbStatus) => ReactNode;
  readonly status: ThumbStatus;
  readonly ringSize: number;
  readonly iconSize: number;
}

function ThumbContent({ render, status, ringSize, iconSize }: ThumbContentProps) {
  if (render) return render(status);
  if (status.proceeding) return <OrvikLoading size={ringSize} color={status.finalTextColor} />;
  return <OrvikIcon name="arrow-forward" size={iconSize} color={status.thumbColor} allowFontScaling={false} />;
}

const styles = StyleSheet.create({
  container: { width: '100%', overflow: 'hidden', justifyContent: 'center' },
  // Within the control, whose own outline is the ring of the keyboard's focus.
  framed: { ...edge, outlineOffset: -1 },
  left: { position: 'absolute', left: 0, top: 0 },
  label: { alignItems: 'center', flexShrink: 1 },
  labelText: { textAlign: 'center', includeFontPadding: false },
});
