/** The time left until a moment, second by second. */

import { useEffect, useRef, useState } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { addZero } from '@/core/time/hourMinute';
import { readTime } from '@/core/time/readTime';
import { appState } from '@/platform/appState';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';

const SECOND = 1000;

/** A date, its text or its milliseconds. */
type Moment = Date | string | number | null | undefined;

/** Nothing is left to a moment that nobody names or that can't be read. */
const timeLeft = (target: number): number => Math.max(0, target - Date.now()) || 0;

/** `onFinish` is for whoever watches it end; one that has ended while nobody looked says nothing. */
export function useCountdown(target: Moment, onFinish?: () => void) {
  const end = target ? readTime(target) : Number.NaN;
  const [totalMs, setTotal] = useState(() => timeLeft(end));
  const isRunning = totalMs > 0;
  const latest = useRef(onFinish);
  useEffect(() => {
    latest.current = onFinish;
  });
  useEffect(() => setTotal(timeLeft(end)), [end]);
  useEffect(() => {
    if (!isRunning) return undefined;
    const timer = setInterval(() => {
      const left = timeLeft(end);
      setTotal(left);
      if (left > 0) return;
      clearInterval(timer);
      latest.current?.();
    }, SECOND);
    const stop = appState.watch((phase) => {
      if (phase === 'active') setTotal(timeLeft(end));
    });
    return () => {
      clearInterval(timer);
      stop();
    };
  }, [end, isRunning]);

  const left = Math.floor(totalMs / SECOND);
  return {
    totalMs,
    days: Math.floor(left / 86_400),
    hours: Math.floor(left / 3600) % 24,
    minutes: Math.floor(left / 60) % 60,
    seconds: left % 60,
    isFinished: !isRunning,
  };
}

/** "2d 03:04:05"; without what is nothing at its beginning. */
const partsOf = ({ days, hours, minutes, seconds }: ReturnType<typeof useCountdown>): readonly string[] => [
  ...(days > 0 ? [`${days}d`, ' '] : []),
  ...(days > 0 || hours > 0 ? [addZero(hours), ':'] : []),
  addZero(minutes),
  ':',
  addZero(seconds),
];

interface CountdownProps {
  readonly targetDate?: Moment;
  readonly size?: FontSizeKey;
  readonly color?: string;
  readonly valueStyle?: StyleProp<TextStyle>;
  readonly separatorStyle?: StyleProp<TextStyle>;
  readonly style?: StyleProp<ViewStyle>;
  readonly onFinish?: () => void;
}

export function Countdown({
  targetDate,
  size = 'body1',
  color = 'brand',
  valueStyle,
  separatorStyle,
  style,
  onFinish,
}: CountdownProps) {
  const { fontSize } = useTheme();
  const countdown = useCountdown(targetDate, onFinish);
  if (countdown.isFinished) return null;
  return (
    <View accessible accessibilityRole="timer" style={[FLEX_ROW_CENTER, style]}>
      {partsOf(countdown).map((part, index) => {
        const isValue = /\d/.test(part);
        return (
          <OrvikText
            // biome-ignore lint/suspicious/noArrayIndexKey: the parts have no other identity than their place
            key={index}
            size={size}
            color={color}
            weight="bold"
            style={[
              { textAlign: 'center', minWidth: isValue ? 1.3 * fontSize[size] : undefined },
              isValue ? valueStyle : separatorStyle,
            ]}
          >
            {part}
          </OrvikText>
        );
      })}
    </View>
  );
}
