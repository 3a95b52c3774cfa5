/** The time left until a moment, second by second. */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { appState } from '@/platform/appState';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FLEX_ROW_CENTER } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FontSizeKey } from '@/shared/ui/theme/tokens';

const SECOND = 1000;

/** "2d 03:04:05"; without what is nothing at its beginning. */
function countdownParts(milliseconds: number): readonly string[] {
  const left = Math.floor(milliseconds / SECOND);
  const [days, hours, minutes, seconds] = [
    Math.floor(left / 86_400),
    Math.floor(left / 3600) % 24,
    Math.floor(left / 60) % 60,
    left % 60,
  ];
  const digits = (value: number) => String(value).padStart(2, '0');
  return [
    ...(days > 0 ? [`${days}d`, ' '] : []),
    ...(days > 0 || hours > 0 ? [digits(hours), ':'] : []),
    digits(minutes),
    ':',
    digits(seconds),
  ];
}

function useTimeLeft(target: number): number {
  const [left, setLeft] = useState(() => target - Date.now());
  const isRunning = left > 0;
  useEffect(() => {
    const read = () => target - Date.now();
    setLeft(read());
    if (!isRunning) return;
    const timer = setInterval(() => setLeft(read()), SECOND);
    const stop = appState.watch((phase) => {
      if (phase === 'active') setLeft(read());
    });
    return () => {
      clearInterval(timer);
      stop();
    };
  }, [target, isRunning]);
  return Math.max(0, left);
}

interface CountdownProps {
  readonly target: Date;
  readonly size?: FontSizeKey;
  readonly color?: string;
}

export function Countdown({ target, size = 'body1', color }: CountdownProps) {
  const { fontSize } = useTheme();
  const left = useTimeLeft(target.getTime());
  if (left === 0) return null;
  return (
    <View accessible accessibilityRole="timer" style={FLEX_ROW_CENTER}>
      {countdownParts(left).map((part, index) => (
        <OrvikText
          // biome-ignore lint/suspicious/noArrayIndexKey: the parts have no other identity than their place
          key={index}
          size={size}
          color={color}
          weight="bold"
          style={{ textAlign: 'center', minWidth: /\d/.test(part) ? 1.3 * fontSize[size] : undefined }}
        >
          {part}
        </OrvikText>
      ))}
    </View>
  );
}
