/** How many of a unit: the one-letter entry is for a count of one, "%d" stands for the count. */
export type UnitTexts = Record<'s' | 'ss' | 'm' | 'mm' | 'h' | 'hh' | 'd' | 'dd' | 'M' | 'MM' | 'y' | 'yy', string>;

/** One way to write a range: the date patterns serve ranges of days, the time patterns ranges with times of day. */
interface RangePatterns {
  startDate: string;
  /** Empty when the start says it all. */
  endDate: string;
  startTime: string;
  endTime: string;
  /** "%ds" is the start text, "%de" the end text. */
  format: string;
}

interface OpeningPatterns {
  startTime: string;
  endTime: string;
  format: string;
}

/** The words and patterns in which a language writes dates and times. */
export interface DateLocale {
  name: string;
  /** Sunday first, as in the two shorter lists. */
  weekdays: readonly string[];
  weekdaysShort: readonly string[];
  weekdaysMin: readonly string[];
  months: readonly string[];
  monthsShort: readonly string[];
  /** 0 is Sunday. */
  weekStart: number;
  /** What the pattern letter "a" writes before and after noon; "am" and "pm" without it. */
  meridiem?: readonly [string, string];
  formats: Record<'LT' | 'LTS' | 'L' | 'LL' | 'LLL' | 'LLLL' | 'l' | 'll' | 'lll' | 'llll' | 'dlyx', string>;
  calendar: {
    lastDay: string;
    sameDay: string;
    nextDay: string;
    lastWeek: string;
    sameWeek: string;
    nextWeek: string;
    sameYear: string;
    sameElse: string;
    /** "%c" is the calendar text. */
    timeFormat: string;
  };
  humane: UnitTexts & {
    /** Up to so many days away a moment is told in units, up to `daysToCalendar` in calendar words. */
    daysToRelative: number;
    daysToCalendar: number;
    /** Units from this one down are not counted. */
    skipFromUnit: 'second';
    /** Closer than this a moment is just now, or soon. */
    startFrom: { value: number; unit: 'second' };
    /** "%u" is the unit's word. */
    soon: string;
    justnow: string;
  };
  period: {
    daysToCalendar: number;
    showSameDayToday: boolean;
  } & Record<'sameYear' | 'sameMonth' | 'sameDay' | 'sameMeridiem' | 'others', RangePatterns>;
  timePeriod: { nextDay: string; open24Hours: string; closed: string } & Record<
    'sameDay' | 'sameMeridiem' | 'crossDay',
    OpeningPatterns
  >;
  /** "%s" is the amount. */
  relativeTime: Omit<UnitTexts, 'ss'> & { future: string; past: string };
  ordinal(value: number): string;
}
