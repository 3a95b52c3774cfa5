/**
 * A progress ring that ends as a result: it spins while work runs, then closes and draws a
 * check mark, a cross or an exclamation mark.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { resolveTextColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { SizeKey } from '@/shared/ui/theme/tokens';
import { OrvikText } from './OrvikText';
import { type LoadingStatus, ProgressRing, type SpinEasing } from './ProgressRing';

export const LOADING_SIZE = {
  xxs: 'm16',
  xs: 'm24',
  sm: 'm36',
  md: 'm48',
  lg: 'm64',
  xl: 'm80',
  xxl: 'm96',
} as const satisfies Record<string, SizeKey>;
export type LoadingSize = keyof typeof LOADING_SIZE;

export const LOADING_THICKNESS: Readonly<Record<LoadingSize, number>> = {
  xxs: 1.5,
  xs: 2,
  sm: 2.5,
  md: 3,
  lg: 3.5,
  xl: 4,
  xxl: 4.5,
};

export interface OrvikLoadingProps {
  readonly size?: LoadingSize | number;
  readonly status?: LoadingStatus;
  /** True for success, false for failure; without it the work still runs. */
  readonly result?: boolean | null;
  readonly color?: string;
  readonly successColor?: string;
  readonly failedColor?: string;
  readonly emptyColor?: string;
  readonly text?: string;
  readonly textStyle?: StyleProp<TextStyle>;
  readonly thickness?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly spinDuration?: number;
  readonly spinEasing?: SpinEasing;
  readonly spinGap?: number;
  readonly ringFillDuration?: number;
  readonly checkmarkDuration?: number;
  readonly onAnimationComplete?: () => void;
  readonly playSoundEffect?: boolean;
  readonly playHaptic?: boolean;
}

const RESULT_STATUS = new Map<unknown, LoadingStatus>([
  [true, 'success'],
  [false, 'failed'],
]);

export const OrvikLoading = memo(function OrvikLoading({
  size = 'md',
  result,
  status = RESULT_STATUS.get(result) ?? 'loading',
  text,
  textStyle,
  thickness = LOADING_THICKNESS[typeof size === 'number' ? 'md' : size],
  style,
  spinDuration = 1000,
  spinEasing = 'linear',
  spinGap = 180,
  ringFillDuration = 100,
  checkmarkDuration = 350,
  ...props
}: OrvikLoadingProps) {
  const theme = useTheme();
  const { t } = useTranslation();
  const side = typeof size === 'number' ? size : theme.size[LOADING_SIZE[size]];
  const failed = props.failedColor ?? resolveTextColor(theme.colors, 'error');
  const color =
    {
      success: props.successColor ?? resolveTextColor(theme.colors, 'success'),
      failed,
      error: failed,
      loading: undefined,
    }[status] ??
    props.color ??
    resolveTextColor(theme.colors, 'info');

  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={text || t(`common.progress.${status === 'error' ? 'failed' : status}`)}
      aria-busy={status === 'loading'}
      style={[styles.container, style]}
    >
      <ProgressRing
        side={side}
        color={color}
        trackColor={props.emptyColor ?? applyOpacity(color, 0.15)}
        thickness={thickness}
        status={status}
        spinDuration={spinDuration}
        spinEasing={spinEasing}
        spinGap={spinGap}
        ringFillDuration={ringFillDuration}
        checkmarkDuration={checkmarkDuration}
        onAnimationComplete={props.onAnimationComplete}
        playSoundEffect={props.playSoundEffect}
        playHaptic={props.playHaptic}
      />
      {text ? (
        <OrvikText color={color} style={[styles.text, { marginTop: (side - 2 * thickness) * 0.16 }, textStyle]}>
          {text}
        </OrvikText>
      ) : null}
    </View>
  );
});
OrvikLoading.displayName = 'OrvikLoading';

const styles = StyleSheet.create({
  container: { alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
