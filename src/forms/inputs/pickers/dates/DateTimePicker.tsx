/** A day and its time: on wheels, or a calendar with the time below. */
import { useMemo, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { isValidDate } from '@/core/time/dateValues';
import { useSpinning } from '../useSpinning';
import { Wheel, WheelRow } from '../Wheel';
import { DatePicker } from './DatePicker';
import { adjustTimeToInterval, clampDateToRange, nearbyDays, withDay } from './moments';
import { hasSystemWheel, SystemWheel } from './SystemWheel';
import { TimePicker, TimeWheels } from './TimePicker';
import { useReportedMove } from './useReportedMove';

interface DateTimePickerProps {
  readonly value?: unknown;
  readonly minuteInterval?: number;
  readonly min?: Date;
  readonly max?: Date;
  readonly mode?: 'wheel' | 'calendar';
  readonly disabled?: boolean;
  readonly style?: { readonly container?: StyleProp<ViewStyle> };
  readonly onChange: (date: Date) => void;
  readonly onSpinningChange?: (isSpinning: boolean) => void;
}

const onDayOf = (time: Date, day: Date): Date => withDay(time, day.getFullYear(), day.getMonth(), day.getDate());

export function DateTimePicker({ value, mode, ...props }: DateTimePickerProps) {
  const given = isValidDate(value) ? value : undefined;
  const shown = adjustTimeToInterval(given, props.minuteInterval);
  useReportedMove(shown, given, props.onChange);
  if (mode === 'calendar') return <CalendarWithTime {...props} value={shown} />;
  return hasSystemWheel ? (
    <SystemWheel {...props} kind="datetime" value={shown} />
  ) : (
    <DateTimeWheels {...props} value={shown} />
  );
}

type ShownProps = Omit<DateTimePickerProps, 'mode'> & { readonly value: Date };

function DateTimeWheels({ value, minuteInterval, min, max, disabled, style, onChange, onSpinningChange }: ShownProps) {
  const { t } = useTranslation();
  const spin = useSpinning(onSpinningChange);
  const today = new Date(value).setHours(0, 0, 0, 0);
  const days = useMemo(() => nearbyDays(new Date(today), min, max), [today, min, max]);
  const report = (date: Date) => onChange(clampDateToRange(date, min, max));
  return (
    <WheelRow disabled={disabled} style={style?.container}>
      <Wheel
        name={t('form.day')}
        items={days}
        value={today}
        disabled={disabled}
        flex={1.8}
        onChange={(day) => report(onDayOf(value, new Date(day)))}
        onSpinningChange={spin('day')}
      />
      <TimeWheels {...{ value, minuteInterval, disabled }} onChange={report} onSpinningChange={spin('time')} />
    </WheelRow>
  );
}

/** Day and time are chosen apart, so each choice builds on the last one and not on the owner's reply. */
function CalendarWithTime({
  value,
  minuteInterval,
  min,
  max,
  disabled,
  style,
  onChange,
  onSpinningChange,
}: ShownProps) {
  const [working, setWorking] = useState(value);
  const choose = (date: Date) => {
    if (disabled) return;
    setWorking(date);
    onChange(date);
  };
  return (
    <View style={style?.container}>
      <DatePicker
        mode="calendar"
        value={working}
        {...{ min, max, disabled }}
        onChange={(day) => choose(onDayOf(working, day))}
      />
      <TimePicker
        value={working}
        {...{ minuteInterval, disabled, onSpinningChange }}
        onChange={(time) => choose(onDayOf(time, working))}
      />
    </View>
  );
}
