/**
 * A button that asks for a slide before something that cannot be undone: the thumb is dragged
 * to the right and, let go past the threshold, runs on to the end and confirms.
 *
 * The thumb moves on the UI thread; what a move means is decided on the application thread,
 * one step after the other. A confirmation counts once the thumb has arrived, and not at all
 * when the button was reset, slid back or left the screen in the meantime.
 */
import {
  memo,
  type ReactNode,
  type Ref,
  type RefObject,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import {
  type LayoutChangeEvent,
  type ScrollView,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  interpolateColor,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { fonts } from '@/platform/fonts';
import { ShrinkingText } from '@/platform/shrinkingText';
import { type IconDescription, OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { BUTTON_SIZE_PRESETS, type ButtonSize, measure } from '@/shared/ui/theme/buttonSizes';
import { adaptiveOpacityColor, blendWithBackground, getContrastColor, toReadablePair } from '@/shared/ui/theme/colors';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { DURATION_QUICK, EASING_ACCORDION } from '@/shared/ui/theme/motion';
import { type ControlColor, resolveColorVariant } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Theme } from '@/shared/ui/theme/theme';
import { initialSlideState, type SlideAction, slideReducer } from './slideState';

const log = logger('SlideButton');

const SPRING_CONFIRM = { damping: 25, stiffness: 300, mass: 1, overshootClamping: false, energyThreshold: 0.01 };
const SLIDE = { duration: DURATION_QUICK, easing: EASING_ACCORDION };
const LEAST_MOVE = 5;

export interface SlideButtonHandle {
  reset(): void;
}

interface ThumbStatus {
  readonly proceeding: boolean;
  readonly thumbColor: string;
  readonly finalTextColor: string;
  readonly thumbDiameter: number;
}

export interface SlideButtonProps {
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
  /** The share of the way at which letting go confirms. */
  readonly threshold?: number;
  readonly disabled?: boolean;
  /** The caller is working; turning false sends the thumb back. */
  readonly proceeding?: boolean;
  readonly onQualifyConfirm?: () => void;
  readonly onConfirm?: () => void;
  readonly onSlideStart?: () => void;
  readonly onSlideEnd?: (isQualified: boolean) => void;
  readonly style?: StyleProp<ViewStyle>;
  /** The scroll view around the button, which holds still during a slide. */
  readonly scrollRef?: RefObject<ScrollView | null>;
  readonly renderThumbStatus?: (status: ThumbStatus) => ReactNode;
  readonly testID?: string;
  readonly ref?: Ref<SlideButtonHandle>;
}

function requestHaptic(type: 'impactLight' | 'impactMedium', reason: string): void {
  emitSystemEvent(Events.UI_HAPTIC_FEEDBACK, { type, reason });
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
  const { size = 'md', threshold = 0.6, disabled = false, proceeding = false, title, icon, style } = props;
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

  // The steps of a gesture arrive faster than the button redraws: they read and change this copy.
  const [state, setState] = useState(() => initialSlideState(proceeding));
  const current = useRef(state);
  const dispatch = (action: SlideAction) => {
    current.current = slideReducer(current.current, action);
    setState(current.current);
  };
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });

  const x = useSharedValue(0);
  const startOffset = useSharedValue(0);
  const pressed = useSharedValue(0);
  /** The finger on the thumb no longer moves it: it has left the button, or the thumb moves by itself. */
  const isLoose = useSharedValue(false);
  /** Names the confirmation whose thumb is on its way; null when none is, or it was called off. */
  const confirmation = useRef<symbol | null>(null);

  const slideBack = () => {
    confirmation.current = null;
    isLoose.value = true;
    x.value = withTiming(0, SLIDE);
    pressed.value = withTiming(0, { duration: DURATION_QUICK });
    dispatch({ type: 'RESET' });
  };

  const confirm = () => {
    const own = Symbol('confirmation');
    confirmation.current = own;
    const arrive = () => {
      if (confirmation.current !== own) return;
      confirmation.current = null;
      // A finger may have caught the thumb on its way.
      isLoose.value = true;
      x.value = withTiming(travel, SLIDE);
      dispatch({ type: 'UPDATE_MULTIPLE', payload: { isProceeding: true, isSliding: false } });
      latest.current.onConfirm?.();
    };
    requestHaptic('impactMedium', 'slide_confirm');
    x.value = withSpring(travel, SPRING_CONFIRM, () => scheduleOnRN(arrive));
  };

  const setScrolling = (isOn: boolean) => latest.current.scrollRef?.current?.setNativeProps?.({ scrollEnabled: isOn });

  const startSlide = () => {
    dispatch({ type: 'SET_SLIDING', payload: true });
    setScrolling(false);
    latest.current.onSlideStart?.();
  };

  const isPastThreshold = (offset: number) => offset >= travel * threshold;

  const checkQualified = (offset: number) => {
    const isQualified = isPastThreshold(offset);
    if (isQualified === current.current.isQualified) return;
    requestHaptic('impactLight', 'slide_qualify');
    dispatch({ type: 'SET_QUALIFIED', payload: isQualified });
    if (isQualified) latest.current.onQualifyConfirm?.();
  };

  const endSlide = (offset: number, isLifted: boolean) => {
    if (!current.current.isSliding || !(travel > 0)) return;
    const isQualified = isLifted && isPastThreshold(offset);
    if (isQualified) confirm();
    else slideBack();
    latest.current.onSlideEnd?.(isQualified);
  };

  const announcePress = () => requestHaptic('impactLight', 'slide_press');
  const releaseScrolling = () => setScrolling(true);

  const isOpen = !disabled && !state.isProceeding;
  const pan = Gesture.Pan()
    .withTestId(`${props.testID ?? 'slide'}-thumb`)
    .enabled(isOpen)
    .minDistance(LEAST_MOVE)
    .shouldCancelWhenOutside(false)
    .onBegin(() => {
      pressed.value = withTiming(1, { duration: DURATION_QUICK });
      scheduleOnRN(announcePress);
    })
    .onStart(() => {
      startOffset.value = x.value;
      isLoose.value = false;
      scheduleOnRN(startSlide);
    })
    .onUpdate((finger) => {
      if (!isOpen || isLoose.value) return;
      // Told from the thumb, which is as high as the button and lies `x` from its left edge.
      const isInside = finger.x + x.value >= 0 && finger.y >= -height / 2 && finger.y <= height * 2;
      if (!isInside) {
        // Here already, or the next move would strand the thumb before it slides back.
        isLoose.value = true;
        scheduleOnRN(slideBack);
        return;
      }
      x.value = Math.min(travel, Math.max(0, startOffset.value + finger.translationX));
      scheduleOnRN(checkQualified, x.value);
    })
    // The system may take the touch away, for a call or another gesture: nobody has let go then.
    .onEnd((_, isLifted) => {
      if (!isLoose.value) scheduleOnRN(endSlide, x.value, isLifted);
    })
    .onFinalize(() => {
      pressed.value = withTiming(0, { duration: DURATION_QUICK });
      scheduleOnRN(releaseScrolling);
    });

  useImperativeHandle(props.ref, () => ({ reset: slideBack }));

  const wasProceeding = useRef(proceeding);
  useEffect(() => {
    if (wasProceeding.current && !proceeding) slideBack();
    wasProceeding.current = proceeding;
  });

  useEffect(
    () => () => {
      confirmation.current = null;
    },
    [],
  );

  useEffect(() => {
    if (!(threshold > 0 && threshold <= 1)) log.warn('threshold should be between 0 and 1', { threshold });
    if (width < thumbDiameter) log.warn('container width is smaller than thumb size', { width, thumbDiameter });
  }, [threshold, width, thumbDiameter]);

  const isBusy = state.isProceeding && !state.isSliding;
  const isProceeding = state.isProceeding;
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
    <Animated.View
      accessible
      accessibilityRole="button"
      accessibilityLabel={title || 'Slide to confirm'}
      accessibilityHint="Slide right to confirm action"
      aria-busy={isBusy}
      aria-disabled={disabled}
      accessibilityActions={isOpen ? [{ name: 'activate' }] : undefined}
      onAccessibilityAction={isOpen ? confirm : undefined}
      onLayout={({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width)}
      testID={props.testID}
      style={[styles.container, style, pill, { backgroundColor: isBusy ? colors.progress : colors.track }]}
    >
      <Animated.View style={[styles.left, pill, { backgroundColor: colors.progress }, progressStyle]} />
      <View pointerEvents="none" style={[FLEX_ROW_CENTER, { gap: theme.spacing.xs, paddingHorizontal: height }]}>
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
      <GestureDetector gesture={pan}>
        <Animated.View style={[styles.left, FLEX_ROW_CENTER, pill, { width: height }, thumbStyle]}>
          <Animated.View
            style={[FLEX_ROW_CENTER, { backgroundColor: isProceeding ? 'transparent' : thumb }, knobStyle]}
          >
            <ThumbContent
              render={props.renderThumbStatus}
              status={{ proceeding: isProceeding, thumbColor: colors.arrow, finalTextColor: finalText, thumbDiameter }}
              ringSize={thumbDiameter - inset}
              iconSize={iconSize}
            />
          </Animated.View>
        </Animated.View>
      </GestureDetector>
    </Animated.View>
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
  const { fontFamily } = useTheme();
  const fontSize = (StyleSheet.flatten(style)?.fontSize ?? size) * getFontScale();
  if (!text) return null;
  return (
    <AnimatedText
      allowFontScaling={false}
      numberOfLines={1}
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
  left: { position: 'absolute', left: 0, top: 0 },
  label: { alignItems: 'center', flexShrink: 1 },
  labelText: { textAlign: 'center', includeFontPadding: false },
});
