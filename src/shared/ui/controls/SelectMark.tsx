/**
 * Says whether something is chosen: a box or circle whose tick draws itself, or a ring whose dot
 * grows. It only draws; the row around it takes the touches and speaks to screen readers.
 */
import { memo, useEffect, useRef } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import Animated, {
  useAnimatedProps,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { ownColors, useForcedGround } from '@/platform/ownColors';
import { measure } from '@/shared/ui/theme/buttonSizes';
import { getContrastColor, SIGN_CONTRAST, toReadable, toReadablePair } from '@/shared/ui/theme/colors';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { FLEX_COLUMN_CENTER } from '@/shared/ui/theme/layout';
import { DURATION_MICRO, DURATION_STANDARD, SPRING_RADIO } from '@/shared/ui/theme/motion';
import type { Palette } from '@/shared/ui/theme/palettes';
import type { SemanticRole } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { THEMES } from '@/shared/ui/theme/theme';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';

export type MarkType = 'checkbox' | 'radio' | 'circleCheck';
export type MarkColor = 'primary' | 'secondary' | 'tertiary' | SemanticRole | (string & {});

interface SelectMarkProps {
  readonly type: MarkType;
  readonly isSelected?: boolean;
  readonly disabled?: boolean;
  readonly color?: MarkColor;
  /** The side, as a text size of the theme or in points; it grows with the person's own type size. */
  readonly size?: FontSizeKey | number;
  /** A font size in it is the side. */
  readonly style?: StyleProp<TextStyle>;
  /** A mark that is chosen from the start draws itself, too. */
  readonly animateOnMount?: boolean;
  readonly animationDuration?: number;
  readonly animationDelay?: number;
}

interface MarkColors {
  readonly border: string;
  readonly fill: string;
  readonly check: string;
}

const LINE_WIDTH = 2;
const TICK_WIDTH = 2.5;
/** Longer than the tick, in sides of its box. */
const TICK_LENGTH = 1.2;

function resolvePair({ primary, neutral, text, semantic }: Palette, color: MarkColor): readonly [string, string] {
  const roles: Readonly<Partial<Record<string, readonly [string, string]>>> = {
    primary: [primary.main, primary.contrastText],
    secondary: [primary.level2, primary.level6],
    tertiary: [neutral.level3, text.primary],
    ...Object.fromEntries(
      Object.entries(semantic).map(([role, { main, contrastText }]) => [role, [main, contrastText]]),
    ),
  };
  return (Object.hasOwn(roles, color) && roles[color]) || [color, getContrastColor(color)];
}

function resolveMarkColors(colors: Palette, color: MarkColor, isSelected: boolean, isDisabled: boolean): MarkColors {
  if (isDisabled) {
    const { border, background, text } = colors;
    return { border: border.secondary, fill: background.tertiary, check: text.disabled };
  }
  const [main, contrast] = resolvePair(colors, color);
  const seen = toReadable(main, [colors.background.primary], SIGN_CONTRAST);
  if (!isSelected) {
    // The colour stands for what is chosen, and for what is wrong.
    const border =
      color === 'error' ? seen : toReadable(colors.text.tertiary, [colors.background.primary], SIGN_CONTRAST);
    return { border, fill: 'transparent', check: colors.text.tertiary };
  }
  const { fill, onFill } = toReadablePair(seen, contrast);
  return { border: fill, fill, check: onFill };
}

export const SelectMark = memo(function SelectMark({
  type,
  isSelected = false,
  disabled = false,
  color = 'info',
  size = 'title1',
  style,
  animateOnMount = false,
  animationDuration = DURATION_STANDARD,
  animationDelay = 0,
}: SelectMarkProps) {
  const theme = useTheme();
  const ownSize = StyleSheet.flatten(style)?.fontSize;
  const side = Math.round((ownSize || measure(theme.fontSize, size)) * getFontScale());
  const ground = useForcedGround();
  const colors = resolveMarkColors((ground ? THEMES[ground] : theme).colors, color, isSelected, disabled);
  const isRadio = type !== 'checkbox' && type !== 'circleCheck';

  const isFirst = useRef(true);
  const progress = useSharedValue(isSelected && !animateOnMount ? 1 : 0);
  useEffect(() => {
    const delay = isFirst.current ? animationDelay : 0;
    isFirst.current = false;
    if (!isSelected) progress.value = withTiming(0, { duration: DURATION_MICRO });
    else if (isRadio) progress.value = withSpring(1, SPRING_RADIO);
    else progress.value = withDelay(delay, withTiming(1, { duration: animationDuration }));
  }, [isSelected, isRadio, animationDuration, animationDelay, progress]);

  const box = { width: side, height: side };
  return (
    <View testID="select-mark" aria-hidden style={[box, ownColors, style]}>
      <View
        style={[
          FLEX_COLUMN_CENTER,
          box,
          {
            borderWidth: LINE_WIDTH,
            borderColor: colors.border,
            borderRadius: type === 'checkbox' ? side * 0.2 : side,
            backgroundColor: isRadio ? 'transparent' : colors.fill,
          },
        ]}
      >
        {isRadio ? (
          <Dot side={side} color={colors.fill} progress={progress} />
        ) : (
          <Tick side={side} color={colors.check} progress={progress} />
        )}
      </View>
    </View>
  );
});
SelectMark.displayName = 'SelectMark';

interface PartProps {
  readonly side: number;
  readonly color: string;
  readonly progress: ReturnType<typeof useSharedValue<number>>;
}

function Dot({ side, color, progress }: PartProps) {
  const diameter = side * 0.48;
  const growth = useAnimatedStyle(() => ({ opacity: progress.value, transform: [{ scale: progress.value }] }));
  return (
    <Animated.View
      style={[{ width: diameter, height: diameter, borderRadius: diameter, backgroundColor: color }, growth]}
    />
  );
}

const AnimatedPath = Animated.createAnimatedComponent(Path);

/** One dash as long as the tick, drawn in from its first end. */
function Tick({ side, color, progress }: PartProps) {
  const length = TICK_LENGTH * side;
  const dash = useAnimatedProps(() => ({ strokeDashoffset: length * (1 - progress.value) }));
  return (
    <Svg width={side} height={side} viewBox={`0 0 ${side} ${side}`}>
      <AnimatedPath
        animatedProps={dash}
        d={`M${0.3 * side} ${0.49 * side}L${0.38 * side} ${0.68 * side}L${0.7 * side} ${0.3 * side}`}
        stroke={color}
        strokeWidth={TICK_WIDTH}
        strokeLinecap="round"
        strokeLinejoin="round"
        strokeDasharray={[length]}
        fill="none"
      />
    </Svg>
  );
}
