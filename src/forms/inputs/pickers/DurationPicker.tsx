/** A length of time, on a wheel. */

import { useMemo } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { humanizeDurationMinutes } from '@/core/time/durationText';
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

export function DurationPicker({ schedule, time, config, value, ...rest }: DurationPickerProps) {
  const { t } = useTranslation();
  const items = useMemo(
    () =>
      generateDurationValues(schedule, time, config).map((minutes) => ({
        value: minutes,
        name: humanizeDurationMinutes(minutes, t),
      })),
    [schedule, time, config, t],
  );
  const [first] = items;
  return first ? <DataPicker {...rest} data={items} labelKey="name" value={value ?? first.value} /> : null;
}
