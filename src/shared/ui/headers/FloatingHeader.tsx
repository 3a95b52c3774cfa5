/**
 * A header over content that scrolls under it: it dissolves as the content moves up, is whole again
 * at the top, and comes back step by step wherever the person scrolls up. Once the content rests it is
 * whole or gone: half of it would stand in the text below. Behind it lies a blurred backdrop as soon as
 * there is something under it.
 *
 * All of that follows the scrolling on the UI thread; only whether the header can be touched is
 * news for the application.
 */
import { type ReactNode, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import Animated, {
  type AnimatedStyle,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { BlurView } from '@/platform/blur';
import { DEFAULT_BLUR_AMOUNT, FIXED_POSITION, FIXED_TOP_POSITION, getElementBlurType } from '@/shared/ui/theme/layout';
import { DURATION_QUICK } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Fog } from '../scrolling/Fog';
import { Header, type HeaderProps } from './Header';

const LEVEL = 10;
/** Scrolled so far, the header has dissolved. */
const DISSOLVE_END = 70;
/** Visibility that a frame of scrolling gives back or takes again; smaller moves do neither. */
const REVEAL = { up: 0.1, down: 0.05, deadBand: 1 };
/** Content that has moved no further for so long rests. */
const REST_MS = 150;
/** Two thresholds, so that a visibility that hovers around one changes nothing. */
const TOUCHABLE = { below: 0.01, above: 0.05 };
const TITLE_SLIDE = 8;
/** Until the content below the title has been measured. */
const CHILDREN_SLIDE = 50;
const BACKDROP_START = 2;
const TINT = { light: 'rgba(255, 255, 255, 0.3)', dark: 'rgba(26, 26, 26, 0.45)' };

type Moving = StyleProp<AnimatedStyle<ViewStyle>>;

interface Dissolving {
  /** How far the content is scrolled; without it the header stays as it is. */
  readonly scrollY?: SharedValue<number>;
  /** From 0 to 1, for an owner who doesn't leave it to the scrolling. */
  readonly visibility?: SharedValue<number>;
  /** The second is where the header has dissolved. */
  readonly titleDissolveRange?: readonly [number, number];
  /** While it is set nothing lies under the header. */
  readonly isFirstCardAtOriginalPosition?: SharedValue<boolean>;
}

interface FloatingHeaderProps
  extends Dissolving,
    Omit<HeaderProps, 'titleRowAnimatedStyle' | 'childrenAnimatedStyle' | 'onChildrenHeightChange'>,
    Pick<ViewProps, 'accessible' | 'accessibilityLabel' | 'accessibilityRole'> {
  /** Shows `searchBarContent` in the place of the children. */
  readonly isSearchActive?: boolean;
  readonly searchBarContent?: ReactNode;
  readonly onHeightChange?: (height: number) => void;
  /** These move its parts in place of the scrolling. */
  readonly titleRowAnimatedStyleOverride?: Moving;
  readonly childrenAnimatedStyleOverride?: Moving;
  readonly backdropAnimatedStyleOverride?: Moving;
  /** The backdrop reaches so far below the header. */
  readonly backdropExtendBy?: number;
  readonly blurTintColor?: string;
  readonly blurAmount?: number;
}

export function FloatingHeader({
  scrollY,
  visibility,
  titleDissolveRange,
  isFirstCardAtOriginalPosition,
  isSearchActive = false,
  searchBarContent,
  onHeightChange,
  titleRowAnimatedStyleOverride,
  childrenAnimatedStyleOverride,
  backdropAnimatedStyleOverride,
  backdropExtendBy = 0,
  blurTintColor,
  blurAmount = DEFAULT_BLUR_AMOUNT,
  accessible,
  accessibilityLabel,
  accessibilityRole,
  containerStyle,
  children: content,
  fogGradient = false,
  ...header
}: FloatingHeaderProps) {
  const { mode, colors, spacing } = useTheme();
  const surface = colors.background.primary;
  // One that goes and comes takes its fog along.
  const isFoggy = fogGradient && scrollY !== undefined;
  const { isTouchable, reveal, onChildrenHeightChange, titleRow, children, backdrop } = useDissolving({
    scrollY,
    visibility,
    titleDissolveRange,
    isFirstCardAtOriginalPosition,
  });
  const lastHeight = useRef(0);
  return (
    <View
      {...{ accessible, accessibilityLabel, accessibilityRole }}
      pointerEvents={isTouchable ? 'box-none' : 'none'}
      // Whoever comes to it by the keyboard sees where they are.
      onFocus={reveal}
      onLayout={({ nativeEvent }) => {
        const { height } = nativeEvent.layout;
        if (height === lastHeight.current) return;
        lastHeight.current = height;
        onHeightChange?.(height);
      }}
      style={[FIXED_TOP_POSITION, styles.floating]}
    >
      {scrollY || backdropAnimatedStyleOverride ? (
        <Animated.View
          testID="header-ground"
          pointerEvents="none"
          style={[
            FIXED_POSITION,
            styles.behind,
            { bottom: -Math.max(0, backdropExtendBy) },
            backdropAnimatedStyleOverride ?? backdrop,
          ]}
        >
          {isFoggy ? (
            <>
              <View style={[FIXED_POSITION, { backgroundColor: surface }]} />
              <View style={styles.below}>
                <Fog color={surface} height={spacing.xl} />
              </View>
            </>
          ) : (
            <BlurView
              blurType={getElementBlurType(mode)}
              blurAmount={blurAmount}
              overlayColor={blurTintColor ?? TINT[mode]}
              solidColor={colors.background.secondary}
              style={FIXED_POSITION}
            />
          )}
        </Animated.View>
      ) : null}
      <Header
        {...header}
        fogGradient={fogGradient && !isFoggy}
        containerStyle={[fogGradient && !isFoggy ? undefined : styles.clear, containerStyle]}
        titleRowAnimatedStyle={titleRowAnimatedStyleOverride ?? titleRow}
        childrenAnimatedStyle={childrenAnimatedStyleOverride ?? children}
        onChildrenHeightChange={onChildrenHeightChange}
      >
        {isSearchActive ? searchBarContent : content}
      </Header>
    </View>
  );
}
FloatingHeader.displayName = 'FloatingHeader';

function useDissolving({ scrollY, visibility: given, titleDissolveRange, isFirstCardAtOriginalPosition }: Dissolving) {
  const atTop = useSharedValue(0);
  const offset = scrollY ?? atTop;
  const dissolveEnd = titleDissolveRange?.[1] ?? DISSOLVE_END;
  const visibility = useSharedValue(1);
  const revealBoost = useSharedValue(0);
  const childrenHeight = useSharedValue(0);
  const [isTouchable, setTouchable] = useState(true);

  const show = (next: number) => {
    'worklet';
    const last = visibility.value;
    visibility.value = next;
    if (next < TOUCHABLE.below && last >= TOUCHABLE.below) scheduleOnRN(setTouchable, false);
    else if (next > TOUCHABLE.above && last <= TOUCHABLE.above) scheduleOnRN(setTouchable, true);
  };
  useAnimatedReaction(
    () => given?.value,
    (wanted) => {
      if (wanted !== undefined) show(wanted);
    },
  );
  useAnimatedReaction(
    () => offset.value,
    (y, before) => {
      if (given) return;
      const step = y - (before ?? 0);
      // Android has no way past the top that would end the boost.
      if (y <= 0) {
        revealBoost.value = 0;
        return;
      }
      if (step < -REVEAL.deadBand) revealBoost.value = Math.min(1, revealBoost.value + REVEAL.up);
      else if (step > REVEAL.deadBand) revealBoost.value = Math.max(0, revealBoost.value - REVEAL.down);
      const isWanted = step < 0 || y < dissolveEnd;
      revealBoost.value = withDelay(REST_MS, withTiming(isWanted ? 1 : 0, { duration: DURATION_QUICK }));
    },
  );
  useAnimatedReaction(
    () => Math.max(1 - Math.min(1, Math.max(0, offset.value / dissolveEnd)), revealBoost.value),
    (wanted) => {
      if (!given) show(wanted);
    },
  );

  const titleRow = useAnimatedStyle(() => ({
    opacity: visibility.value,
    transform: [{ translateY: TITLE_SLIDE * (visibility.value - 1) }],
  }));
  const children = useAnimatedStyle(() => ({
    opacity: visibility.value,
    transform: [{ translateY: (childrenHeight.value || CHILDREN_SLIDE) * (visibility.value - 1) }],
  }));
  const backdrop = useAnimatedStyle(() => {
    const hasContentBelow = offset.value > BACKDROP_START && !isFirstCardAtOriginalPosition?.value;
    return { opacity: hasContentBelow ? visibility.value : 0 };
  });

  const reveal = () => {
    revealBoost.value = 1;
    visibility.value = 1;
    setTouchable(true);
  };
  const onChildrenHeightChange = (height: number) => {
    childrenHeight.value = height;
  };
  return { isTouchable, reveal, onChildrenHeightChange, titleRow, children, backdrop };
}

const styles = StyleSheet.create({
  floating: { zIndex: LEVEL, elevation: LEVEL },
  behind: { zIndex: -1 },
  below: { position: 'absolute', top: '100%', left: 0, right: 0 },
  clear: { backgroundColor: 'transparent' },
});
