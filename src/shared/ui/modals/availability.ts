import { normalizeTimeInput } from '@/core/time/hourMinute';
import { readTime } from '@/core/time/readTime';
import { toYYYYMMDDInTz } from '@/core/time/timeZone';

/** The opening times of single days, as requests from outside carry them. */
interface DatedSchedule {
  readonly date: string | number | Date;
  readonly open?: ReadonlyArray<{ readonly start: string; readonly end: string }>;
}

interface TimeOfDay {
  readonly day: number;
  /** Hours and minutes as one number; 2400 ends a day. */
  readonly time: number;
}

/** Opening hours as pickers take them. */
export interface Availability {
  readonly periods: readonly never[];
  readonly specific?: ReadonlyArray<{
    readonly date: string;
    readonly periods: ReadonlyArray<{ readonly open: TimeOfDay; readonly close: TimeOfDay }>;
  }>;
}

const CALENDAR_DAY = /^\d{4}-\d{2}-\d{2}$/;

function toCalendarDay(date: DatedSchedule['date'], timeZone?: string): string {
  if (typeof date === 'string' && CALENDAR_DAY.test(date)) return date;
  return toYYYYMMDDInTz(new Date(readTime(date)), timeZone);
}

const at = (time: string): TimeOfDay => ({ day: 0, time: Number(normalizeTimeInput(time)) });

export function convertScheduleToAvailability(schedule: unknown, timeZone?: string): Availability {
  if (!Array.isArray(schedule)) return { periods: [] };
  return {
    periods: [],
    specific: schedule.map(({ date, open = [] }: DatedSchedule) => ({
      date: toCalendarDay(date, timeZone),
      periods: open.map(({ start, end }) => ({ open: at(start), close: at(end) })),
    })),
  };
}
