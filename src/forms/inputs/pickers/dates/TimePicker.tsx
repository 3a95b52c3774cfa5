/** A time of the clock, whatever the day. */
import { useMemo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useSpinning } from '../useSpinning';
import { Wheel, WheelRow } from '../Wheel';
import { adjustTimeToInterval, clampDateToRange, hourItems, minuteItems, normalizeToToday } from './moments';
import { hasSystemWheel, SystemWheel } from './SystemWheel';
import { useReportedMove } from './useReportedMove';

interface TimePickerProps {
  readonly value?: unknown;
  readonly minuteInterval?: number;
  readonly min?: Date;
  readonly max?: Date;
  /** Hours up to 23, or up to 12; as the phone is set unless given. */
  readonly is24Hour?: boolean;
  readonly disabled?: boolean;
  readonly style?: { readonly container?: StyleProp<ViewStyle> };
  readonly onChange: (date: Date) => void;
  readonly onSpinningChange?: (isSpinning: boolean) => void;
}

export function TimePicker({
  value,
  minuteInterval,
  min,
  max,
  is24Hour,
  disabled = false,
  style,
  onChange,
  onSpinningChange,
}: TimePickerProps) {
  const given = normalizeToToday(value);
  const shown = adjustTimeToInterval(given, minuteInterval);
  useReportedMove(shown, given, onChange);
  const [first, last] = [normalizeToToday(min), normalizeToToday(max)];
  if (hasSystemWheel) {
    const times = { min: first, max: last, minuteInterval, is24Hour, disabled, style, onChange, onSpinningChange };
    return <SystemWheel {...times} kind="time" value={shown} />;
  }
  const report = (date: Date) => onChange(clampDateToRange(date, first, last));
  return (
    <WheelRow disabled={disabled} style={style?.container}>
      <TimeWheels {...{ minuteInterval, is24Hour, disabled, onSpinningChange }} value={shown} onChange={report} />
    </WheelRow>
  );
}

interface TimeWheelsProps
  extends Pick<TimePickerProps, 'minuteInterval' | 'is24Hour' | 'disabled' | 'onChange' | 'onSpinningChange'> {
  readonly value: Date;
}

/** The hour and the minute, beside whatever else stands in the row. */
export function TimeWheels({ value, minuteInterval, is24Hour, disabled, onChange, onSpinningChange }: TimeWheelsProps) {
  const { t } = useTranslation();
  const spin = useSpinning(onSpinningChange);
  const hours = useMemo(() => hourItems(is24Hour), [is24Hour]);
  const minutes = useMemo(() => minuteItems(minuteInterval), [minuteInterval]);
  const at = (hour: number, minute: number) => {
    const date = new Date(value);
    date.setHours(hour, minute);
    onChange(date);
  };
  return (
    <>
      <Wheel
        name={t('form.hour')}
        items={hours}
        value={value.getHours()}
        disabled={disabled}
        onChange={(hour) => at(hour, value.getMinutes())}
        onSpinningChange={spin('hour')}
      />
      <Wheel
        name={t('form.minute')}
        items={minutes}
        value={value.getMinutes()}
        disabled={disabled}
        onChange={(minute) => at(value.getHours(), minute)}
        onSpinningChange={spin('minute')}
      />
    </>
  );
}
