import type { ComponentType } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface DateWheelProps {
  readonly mode: 'date' | 'time' | 'datetime';
  readonly date: Date;
  readonly min?: Date;
  readonly max?: Date;
  readonly minuteInterval?: number;
  /** As Apple writes it, with the way to count hours: `de-DE@hours=h23`. */
  readonly locale: string;
  readonly isDark: boolean;
  readonly onChange: (date: Date) => void;
  readonly onSpinningChange?: (isSpinning: boolean) => void;
  readonly style?: StyleProp<ViewStyle>;
}

/** The phone's own wheels for days and times; null where an app draws its own. */
export type DateWheel = ComponentType<DateWheelProps> | null;
