/** A day and one of its free times. With a time zone, both are those of the place. */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { parseSlotValue, type Slot } from '@/core/time/dateValues';
import {
  convertToTimezone,
  getStartOfDayInTz,
  getTimeInTimezone,
  isValidTimezone,
  readClock,
  reinterpretWallClockAsTz,
} from '@/core/time/timeZone';
import { useBuilt } from '@/core/util/useBuilt';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { DataPicker } from '../DataPicker';
import { DatePicker } from '../dates/DatePicker';
import { DayStrip } from './DayStrip';
import { generateSlotsForDay, getDays, getInitialDate, type SlotRules } from './slots';

type SlotView = 'dateTime' | 'date' | 'time';

interface SlotPickerProps extends SlotRules {
  /** Says where the picker stands at first. */
  readonly value?: unknown;
  /**
   * Counts only if `value` names no free day.
   */
  readonly initialDate?: unknown;
  /**
   * 'date' hides the wheel and takes the first slot of the day; 'time' hides the days and stays on
   * the one picked at the start.
   */
  readonly view?: SlotView;
  readonly showTimeRange?: boolean;
  /**
   * Counted from today, which is included; up to seven are shown as a strip.
   */
  readonly maxDays?: number;
  readonly style?: StyleProp<ViewStyle>;
  /** Also told what the picker chose by itself; null where nothing is free. */
  readonly onChange: (slot: Slot | null) => void;
}

const DEFAULT_DAYS = 90;
/** More days than these are easier to find in a calendar. */
const DAYS_IN_STRIP = 7;

export function SlotPicker({
  availability,
  config,
  disabled,
  timeZone: zone,
  value,
  initialDate,
  view = 'dateTime',
  showTimeRange = true,
  maxDays = DEFAULT_DAYS,
  style,
  onChange,
}: SlotPickerProps) {
  const { spacing } = useTheme();
  // A zone that isn't known is treated like none, which means the phone's clock.
  const timeZone = zone && isValidTimezone(zone) ? zone : undefined;
  // Kept as one object because every free day is worked out from it: with 90 days that is 90 runs
  // of `generateSlotsForDay`. A caller that passes a new `availability` on each render brings them
  // all back.
  const rules = useMemo(
    () => ({ availability, config, disabled, timeZone }),
    [availability, config, disabled, timeZone],
  );
  const days = useMemo(() => getDays(rules, maxDays), [rules, maxDays]);
  const available = useMemo(() => days.filter((day) => day.isAvailable).map((day) => day.date), [days]);
  const clockOf = ({ startTime }: Slot): string => getTimeInTimezone(startTime, timeZone);

  // Read once. A later change of `value` or `initialDate` doesn't move the picker.
  const [day, setDay] = useState(() => getInitialDate(available, { initialDate, value, timeZone }));
  // The time of the clock is kept, so that another day offers the same one where it can.
  const [time, setTime] = useState(() => {
    const slot = parseSlotValue(value);
    return slot && clockOf(slot);
  });
  const slots = useMemo(() => generateSlotsForDay(rules, day), [rules, day]);
  // The same time of the clock first, then the day's first slot, then null. With 10:00 chosen, a
  // day that offers 09:00 and 09:30 gives 09:00.
  const chosen = (view !== 'date' && slots.find((slot) => clockOf(slot) === time)) || slots[0] || null;

  // Lets the effect below leave out `onChange`, which may be a new function on each render. Layout
  // effects run before ordinary ones, so the report finds this render's slot and callback.
  const latest = useRef({ chosen, onChange });
  useLayoutEffect(() => {
    latest.current = { chosen, onChange };
  });
  // A number, since slots are new objects whenever they are worked out again; the same start isn't
  // reported twice for that. The first render reports too, which tells the owner of a choice
  // nobody made by hand.
  const start = chosen?.startTime.getTime();
  // biome-ignore lint/correctness/useExhaustiveDependencies: each other slot is reported, and each day without one.
  useEffect(() => latest.current.onChange(latest.current.chosen), [start, day]);

  const chooseDay = (date: Date) => {
    // Takes the slot shown, not the time once asked for: after a fallback from 10:00 to 09:00, the
    // next day is searched for 09:00.
    setTime(chosen && clockOf(chosen));
    setDay(getStartOfDayInTz(date, timeZone));
  };
  return (
    <View style={[{ gap: spacing.md }, style]}>
      {view === 'time' ? null : days.length <= DAYS_IN_STRIP ? (
        <DayStrip days={days} selectedDay={day} onSelectDay={chooseDay} timeZone={timeZone} />
      ) : (
        <SlotCalendar
          {...{ available, day, timeZone }}
          disabled={view === 'date' && available.length === 0}
          onChange={chooseDay}
        />
      )}
      {view === 'date' ? null : (
        <SlotWheel {...{ slots, chosen, timeZone, showTimeRange }} onChange={(slot) => setTime(clockOf(slot))} />
      )}
    </View>
  );
}

interface SlotCalendarProps {
  readonly available: readonly Date[];
  readonly day: Date;
  readonly timeZone?: string;
  /**
   * Set where only the day is asked for and none is free; the calendar then has no bounds either.
   */
  readonly disabled: boolean;
  readonly onChange: (date: Date) => void;
}

/** The calendar lives on the phone's clock, so it is given days that read there as those of the place. */
function SlotCalendar({ available, day, timeZone, disabled, onChange }: SlotCalendarProps) {
  // Must be undone on the way out by `reinterpretWallClockAsTz`. Midnight of 10 March in Singapore
  // becomes a moment that reads 10 March, 00:00 on the phone, and the day picked is turned back
  // into one of the place.
  const shown = (date: Date): Date => convertToTimezone(date, timeZone);
  // In the order of `available`, earliest first, so the first and the last serve as the calendar's
  // bounds.
  const enabledDates = useBuilt([available, timeZone], () => available.map(shown));
  return (
    <DatePicker
      mode="calendar"
      value={shown(day)}
      enabledDates={enabledDates}
      min={enabledDates[0]}
      max={enabledDates.at(-1)}
      disableMonthPicker
      disableYearPicker
      disabled={disabled}
      onChange={(date) => onChange(reinterpretWallClockAsTz(date, timeZone))}
    />
  );
}

interface SlotWheelProps {
  readonly slots: readonly Slot[];
  readonly chosen: Slot | null;
  readonly timeZone?: string;
  readonly showTimeRange: boolean;
  readonly onChange: (slot: Slot) => void;
}

function SlotWheel({ slots, chosen, timeZone, showTimeRange, onChange }: SlotWheelProps) {
  const { t } = useTranslation();
  // The start as ISO text identifies a slot on the wheel; it is unique because a day holds one
  // slot for each start.
  const items = useMemo(() => {
    const textOf = (date: Date): string => readClock(date, timeZone).format('LT');
    return slots.map(({ startTime, endTime }) => ({
      value: startTime.toISOString(),
      label: showTimeRange ? `${textOf(startTime)} - ${textOf(endTime)}` : textOf(startTime),
    }));
  }, [slots, timeZone, showTimeRange]);
  return (
    <DataPicker
      name={t('form.time')}
      data={items}
      value={chosen?.startTime.toISOString() ?? ''}
      disabled={slots.length === 0}
      onChange={(start) => {
        // Turns the wheel's text back into a slot. A text without one, such as the empty value of
        // a day with no slots, changes nothing.
        const slot = slots.find(({ startTime }) => startTime.toISOString() === start);
        if (slot) onChange(slot);
      }}
    />
  );
}
