/** A day, on three wheels or in a calendar. */
import { useMemo } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { isValidDate } from '@/core/time/dateValues';
import { useBuilt } from '@/core/util/useBuilt';
import { useSpinning } from '../useSpinning';
import { Wheel, WheelRow } from '../Wheel';
import { type DatePickerProps, MonthCalendar } from './MonthCalendar';
import { clampDateToRange, type DatePart, dayItems, monthItems, orderOfParts, withDay, yearItems } from './moments';
import { hasSystemWheel, SystemWheel } from './SystemWheel';

export function DatePicker({ value, mode, ...props }: DatePickerProps) {
  const shown = isValidDate(value) ? value : new Date();
  const isCalendar = mode ? mode === 'calendar' : Boolean(props.enabledDates ?? props.disabledDates);
  if (isCalendar) return <MonthCalendar {...props} value={shown} />;
  return hasSystemWheel ? (
    <SystemWheel {...props} kind="date" value={shown} />
  ) : (
    <DateWheels {...props} value={shown} />
  );
}

function DateWheels({
  value,
  min,
  max,
  disabled = false,
  style,
  onChange,
  onSpinningChange,
}: DatePickerProps & { readonly value: Date }) {
  const { t } = useTranslation();
  const spin = useSpinning(onSpinningChange);
  const [year, month, day] = [value.getFullYear(), value.getMonth(), value.getDate()];
  const months = useMemo(monthItems, []);
  const days = useMemo(() => dayItems(year, month), [year, month]);
  const [first, last] = [min?.getFullYear(), max?.getFullYear()];
  const years = useBuilt([first, last, year], () => yearItems(value, min, max));

  const report = (date: Date) => onChange(clampDateToRange(date, min, max));
  const wheels = {
    D: {
      items: days,
      value: day,
      name: t('form.day'),
      onChange: (next: number) => report(withDay(value, year, month, next)),
    },
    M: {
      items: months,
      value: month,
      name: t('form.month'),
      onChange: (next: number) => report(withDay(value, year, next, day)),
    },
    Y: {
      items: years,
      value: year,
      name: t('form.year'),
      onChange: (next: number) => report(withDay(value, next, month, day)),
    },
  } satisfies Record<DatePart, object>;
  return (
    <WheelRow disabled={disabled} style={style?.container}>
      {orderOfParts().map((part) => (
        <Wheel
          key={part}
          {...wheels[part]}
          disabled={disabled}
          flex={part === 'M' ? 1.6 : 1}
          onSpinningChange={spin(part)}
        />
      ))}
    </WheelRow>
  );
}
