import { requireNativeView, requireOptionalNativeModule } from 'expo';
import type { DateWheelProps, DateWheel as Wheel } from './types';

/** What a calendar and a clock on the wall show; months count from 1. */
interface Moment {
  readonly year: number;
  readonly month: number;
  readonly day: number;
  readonly hour: number;
  readonly minute: number;
}

interface SystemProps extends Omit<DateWheelProps, 'date' | 'min' | 'max' | 'onChange' | 'onSpinningChange'> {
  readonly date: Moment;
  readonly min?: Moment;
  readonly max?: Moment;
  readonly onDateChange: (event: { nativeEvent: Moment }) => void;
  readonly onSpin: (event: { nativeEvent: { isSpinning: boolean } }) => void;
}

const SystemWheel = requireOptionalNativeModule<object>('DateWheel') && requireNativeView<SystemProps>('DateWheel');

/**
 * No milliseconds: the script's engine counts them as if clocks had always been set as today, the system knows better,
 * and a birthday in Singapore before 1982 would become the day before.
 */
const toMoment = (date: Date): Moment => ({
  year: date.getFullYear(),
  month: date.getMonth() + 1,
  day: date.getDate(),
  hour: date.getHours(),
  minute: date.getMinutes(),
});

export const DateWheel: Wheel =
  SystemWheel &&
  (({ date, min, max, minuteInterval = 1, onChange, onSpinningChange, ...props }) => (
    <SystemWheel
      {...props}
      minuteInterval={minuteInterval}
      date={toMoment(date)}
      min={min && toMoment(min)}
      max={max && toMoment(max)}
      onDateChange={({ nativeEvent: { year, month, day, hour, minute } }) =>
        onChange(new Date(year, month - 1, day, hour, minute))
      }
      onSpin={({ nativeEvent }) => onSpinningChange?.(nativeEvent.isSpinning)}
    />
  ));
