/** A length of time, on a wheel. */
import { useMemo } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { DataPicker } from './DataPicker';
import { generateDurationValues } from './durations';

interface DurationPickerProps {
  /** The days with their opening times, within which the time must end. */
  readonly schedule?: unknown;
  /** When it starts. */
  readonly time?: unknown;
  /** { duration, min, max }, in minutes. */
  readonly config?: unknown;
  readonly value?: unknown;
  readonly disabled?: boolean;
  readonly name?: string;
  readonly onChange: (minutes: unknown) => void;
  readonly onSpinningChange?: (isSpinning: boolean) => void;
}

function useDurationText(): (minutes: number) => string {
  const { t } = useTranslation();
  return useMemo(
    () => (total) => {
      const [hours, minutes] = [Math.floor(total / 60), total % 60];
      const minuteText = t('duration.minute', { count: minutes });
      if (hours === 0) return minuteText;
      const hourText = t('duration.hour', { count: hours });
      return minutes === 0 ? hourText : t('duration.hourMinute', { hours: hourText, minutes: minuteText });
    },
    [t],
  );
}

export function DurationPicker({ schedule, time, config, value, ...rest }: DurationPickerProps) {
  const textOf = useDurationText();
  const items = useMemo(
    () => generateDurationValues(schedule, time, config).map((minutes) => ({ value: minutes, name: textOf(minutes) })),
    [schedule, time, config, textOf],
  );
  const [first] = items;
  return first ? <DataPicker {...rest} data={items} labelKey="name" value={value ?? first.value} /> : null;
}
