import { requireNativeView, requireOptionalNativeModule } from 'expo';
import type { DateWheelProps, DateWheel as Wheel } from './types';

interface SystemProps extends Omit<DateWheelProps, 'date' | 'min' | 'max' | 'onChange' | 'onSpinningChange'> {
  readonly date: number;
  readonly min?: number;
  readonly max?: number;
  readonly onDateChange: (event: { nativeEvent: { date: number } }) => void;
  readonly onSpin: (event: { nativeEvent: { isSpinning: boolean } }) => void;
}

const SystemWheel = requireOptionalNativeModule<object>('DateWheel') && requireNativeView<SystemProps>('DateWheel');

export const DateWheel: Wheel =
  SystemWheel &&
  (({ date, min, max, minuteInterval = 1, onChange, onSpinningChange, ...props }) => (
    <SystemWheel
      {...props}
      minuteInterval={minuteInterval}
      date={date.getTime()}
      min={min?.getTime()}
      max={max?.getTime()}
      onDateChange={({ nativeEvent }) => onChange(new Date(nativeEvent.date))}
      onSpin={({ nativeEvent }) => onSpinningChange?.(nativeEvent.isSpinning)}
    />
  ));
