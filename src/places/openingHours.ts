/**
 * Whether a place is open, until when, and when it opens next.
 *
 * Hours are read on the clock on the place's wall, whatever the phone's clock shows. A moment there
 * is a count of minutes on its calendar, so that midnight, the week's end and a late night that
 * belongs to the evening before are plain arithmetic.
 */
import { formatDateTime } from '@/core/time/formatDateTime';
import { dateToHhmm, formatTimeForDisplay, normalizeTimeInput, parseTimeToMinutes } from '@/core/time/hourMinute';
import { DAY_NAMES, readClock } from '@/core/time/timeZone';
import type {
  OpeningHours,
  Place,
  PlaceOpeningHoursPeriod,
  PlaceOpeningHoursSpecific,
} from '@/data/records/places/place';

export const STATUS = { OPEN: 'open', CLOSING_SOON: 'closing_soon', CLOSED: 'closed', UNKNOWN: 'unknown' } as const;
type Status = (typeof STATUS)[keyof typeof STATUS];

/** Services of a place that may keep hours of their own. */
type HoursType = 'pickup' | 'delivery' | 'dinein';

type TimeValue = number | string;
type HoursOwner = Pick<Place, 'openingHours'> & Partial<Pick<Place, 'pickup' | 'deliver' | 'dinein' | 'locale'>>;

export interface OpeningStatus {
  status: Status;
  isOpen: boolean;
  /** No instant: its local fields show the place's clock, as those of `nextCloseTime` do. */
  nextOpenTime?: Date;
  /** Whether `nextOpenTime` lies on another day than today at the place. */
  opensAnotherDay?: boolean;
  nextCloseTime?: Date;
  currentPeriod?: { openTime: string; closeTime: string; is24Hours?: true };
}

export interface StatusOptions {
  /** Of a place: the hours of one of its services. */
  fulfillmentType?: HoursType;
  /** Now unless given. */
  checkDate?: Date;
  /** A place's own unless given; a bare record of hours is read on the device's clock. */
  timeZone?: string | null;
  /** Counts a break as closed. */
  includeBreaks?: boolean;
}

/** An opening in minutes on the place's calendar; `closes` is the first minute after it. */
interface Shift {
  readonly opens: number;
  readonly closes: number;
  readonly period: PlaceOpeningHoursPeriod;
}

const CLOSING_SOON_MINUTES = 30;
const DAY = 1440;
const DAYS_AHEAD = 7;
const BREAK = 60;
const DAY_IN_MS = 86_400_000;
const END_OF_DAY = 2400;

/** Since midnight; 2400 is the end of the day. */
export const timeToMinutes = (time: TimeValue | undefined): number => parseTimeToMinutes(normalizeTimeInput(time));

/** Whether a period goes on after midnight. One that closes at 0 ends with its day. */
export function isLateNightPeriod(open: TimeValue, close: TimeValue): boolean {
  const closes = timeToMinutes(close);
  return closes !== 0 && closes < timeToMinutes(open);
}

/** A range holds its opening and not its close. */
export function isTimeInRange(time: TimeValue, open: TimeValue, close: TimeValue, lateNight = false): boolean {
  const [at, opens, closes] = [timeToMinutes(time), timeToMinutes(open), timeToMinutes(close)];
  return lateNight ? at >= opens || at < closes : at >= opens && at < closes;
}

/** Of one period: where the next follows at once, `getOpeningStatus` knows. A close before the time is after midnight. */
export function getMinutesToClose(time: TimeValue, close: TimeValue): number {
  const left = timeToMinutes(close) - timeToMinutes(time);
  return left < 0 ? left + DAY : left;
}

/** On the device's clock. */
export const parseTimeToDate = (time: TimeValue, date: Date): Date =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate(), 0, timeToMinutes(time));

export const formatTime = dateToHhmm;

export const getDayName = (date: Date): string => DAY_NAMES[date.getDay()] ?? '';

// --- which hours

/** Fills in the closes and leaves out what never opens; the very same record when there is nothing to do. */
function complete(hours: OpeningHours): OpeningHours {
  const all = [hours.periods, ...(hours.specific ?? []).map(({ periods }) => periods)].flatMap((list) => list ?? []);
  if (all.every(({ open, close }) => open && close)) return hours;
  const fill = (periods: readonly PlaceOpeningHoursPeriod[] | null | undefined): PlaceOpeningHoursPeriod[] =>
    (periods ?? [])
      .filter(({ open }) => open)
      .map((period) => (period.close ? period : { ...period, close: { day: period.open.day, time: END_OF_DAY } }));
  return {
    ...hours,
    ...(hours.periods && { periods: fill(hours.periods) }),
    ...(hours.specific && { specific: hours.specific.map((day) => ({ ...day, periods: fill(day.periods) })) }),
  };
}

const SERVICES = { pickup: 'pickup', delivery: 'deliver', dinein: 'dinein' } as const;

/** Hours of a service, with each close filled in; the place's own for a service that has none. */
export function selectFulfillmentHours(place: HoursOwner, type?: HoursType): OpeningHours | undefined {
  const hours = (type && place[SERVICES[type]]?.hours) ?? place.openingHours;
  return hours ? complete(hours) : undefined;
}

const HOURS_TYPES: Readonly<Partial<Record<string, HoursType>>> = {
  pickup: 'pickup',
  deliver: 'delivery',
  dinein: 'dinein',
};

/** Whatever else people order by goes by the hours of the place itself. */
export const toHoursFulfillmentType = (fulfillmentType: string): HoursType | undefined => HOURS_TYPES[fulfillmentType];

const isRecordOfHours = (subject: HoursOwner | OpeningHours): subject is OpeningHours =>
  'periods' in subject || 'specific' in subject;

// --- the place's calendar

const readMinutes = (moment: Date, zone: string | null | undefined): number => {
  const at = readClock(moment, zone);
  return Date.UTC(at.year(), at.month(), at.date(), at.hour(), at.minute()) / 60_000;
};

const dayOf = (minutes: number): number => Math.floor(minutes / DAY);

/** A date whose local fields show the minute. */
function toDate(minutes: number): Date {
  const day = new Date(dayOf(minutes) * DAY_IN_MS);
  return new Date(day.getUTCFullYear(), day.getUTCMonth(), day.getUTCDate(), 0, minutes % DAY);
}

function findSpecialDay({ specific }: OpeningHours, day: number): PlaceOpeningHoursSpecific | undefined {
  const date = new Date(day * DAY_IN_MS);
  const [year, month, dayOfMonth] = [date.getUTCFullYear(), date.getUTCMonth() + 1, date.getUTCDate()];
  const fits = (wanted: number, actual: number): boolean => wanted === 0 || wanted === actual;
  return specific?.find(
    (entry) =>
      entry.date && fits(entry.date.year, year) && fits(entry.date.month, month) && fits(entry.date.day, dayOfMonth),
  );
}

function periodsOn(hours: OpeningHours, day: number): readonly PlaceOpeningHoursPeriod[] {
  const special = findSpecialDay(hours, day);
  if (special) return special.periods ?? [];
  const weekday = new Date(day * DAY_IN_MS).getUTCDay();
  return hours.periods?.filter(({ open }) => open.day % 7 === weekday) ?? [];
}

/** What opens on a day. A special day takes no late night over from the evening before, which ends at midnight then. */
function shiftsOn(hours: OpeningHours, day: number): Shift[] {
  const isCutAtMidnight = findSpecialDay(hours, day + 1) !== undefined;
  return periodsOn(hours, day).flatMap((period) => {
    const opens = timeToMinutes(period.open.time);
    const closes = timeToMinutes(period.close?.time ?? END_OF_DAY) || DAY;
    if (closes === opens) return [];
    const length = closes > opens ? closes : isCutAtMidnight ? DAY : closes + DAY;
    return { opens: day * DAY + opens, closes: day * DAY + length, period };
  });
}

const findShift = (hours: OpeningHours, at: number): Shift | undefined =>
  [...shiftsOn(hours, dayOf(at)), ...shiftsOn(hours, dayOf(at) - 1)].find(
    ({ opens, closes }) => opens <= at && at < closes,
  );

function findNextOpening(hours: OpeningHours, at: number): number | undefined {
  for (let day = dayOf(at); day <= dayOf(at) + DAYS_AHEAD; day += 1) {
    const openings = shiftsOn(hours, day).flatMap(({ opens }) => (opens > at ? opens : []));
    if (openings.length > 0) return Math.min(...openings);
  }
  return undefined;
}

/** When the doors really close: lunch and afternoon, or an evening and its small hours, may be noted as two periods. */
function findClosing(hours: OpeningHours, at: number, current: Shift): number | undefined {
  let { closes } = current;
  for (let next = findShift(hours, closes); next; next = findShift(hours, closes)) {
    if (closes - at > DAYS_AHEAD * DAY) return undefined;
    closes = next.closes;
  }
  return closes;
}

// --- answers

/** One that would pass midnight is none. */
function isBreak({ period: { busy } }: Shift, at: number): boolean {
  if (!busy) return false;
  const begins = timeToMinutes(busy.time);
  const time = at % DAY;
  return begins + BREAK <= DAY && begins <= time && time < begins + BREAK;
}

function describeClosed(hours: OpeningHours, at: number): OpeningStatus {
  const next = findNextOpening(hours, at);
  const closed = { status: STATUS.CLOSED, isOpen: false };
  return next === undefined
    ? closed
    : { ...closed, nextOpenTime: toDate(next), opensAnotherDay: dayOf(next) !== dayOf(at) };
}

export function getOpeningStatus(
  subject: HoursOwner | OpeningHours | null | undefined,
  { fulfillmentType, checkDate = new Date(), timeZone, includeBreaks = false }: StatusOptions = {},
): OpeningStatus {
  const isPlace = subject && !isRecordOfHours(subject);
  const hours = isPlace ? selectFulfillmentHours(subject, fulfillmentType) : subject && complete(subject);
  if (!hours?.periods?.length && !hours?.specific?.length) return { status: STATUS.UNKNOWN, isOpen: false };

  const at = readMinutes(checkDate, timeZone || (isPlace ? subject.locale?.timeZone : null));
  const shift = findShift(hours, at);
  if (!shift) return describeClosed(hours, at);

  const { open, close } = shift.period;
  if (shift.opens % DAY === 0 && shift.closes - shift.opens === DAY) {
    const currentPeriod = { openTime: '00:00', closeTime: '24:00', is24Hours: true } as const;
    return { status: STATUS.OPEN, isOpen: true, currentPeriod };
  }
  const closes = findClosing(hours, at, shift);
  const isClosingSoon = closes !== undefined && closes - at <= CLOSING_SOON_MINUTES;
  if (includeBreaks && !isClosingSoon && isBreak(shift, at)) return { status: STATUS.CLOSED, isOpen: false };
  return {
    status: isClosingSoon ? STATUS.CLOSING_SOON : STATUS.OPEN,
    isOpen: true,
    ...(closes !== undefined && { nextCloseTime: toDate(closes) }),
    currentPeriod: {
      openTime: formatTimeForDisplay(normalizeTimeInput(open.time)),
      closeTime: formatTimeForDisplay(timeToMinutes(close?.time) === 0 ? END_OF_DAY : normalizeTimeInput(close?.time)),
    },
  };
}

export const isPlaceOpen = (place: HoursOwner | null | undefined, options?: StatusOptions): boolean =>
  getOpeningStatus(place, options).isOpen;

/** The periods that begin on the date's day, as the place notes them. */
export function getPeriodsForDate(
  place: HoursOwner,
  date: Date,
  type?: HoursType,
  zone: string | null | undefined = place.locale?.timeZone,
): readonly PlaceOpeningHoursPeriod[] {
  const hours = selectFulfillmentHours(place, type);
  return hours ? periodsOn(hours, dayOf(readMinutes(date, zone))) : [];
}

interface StatusText {
  key:
    | 'places.detail.open24Hours'
    | 'places.detail.closesAt'
    | 'places.detail.openNow'
    | 'places.detail.opensAt'
    | 'places.detail.opensOn'
    | 'places.detail.closedNow';
  params?: { time: string; day?: string };
}

const timeOf = (date: Date): string => formatDateTime(date).format('LT');

/** The words for a status, to be translated; none for a place without hours. */
export function getOpeningStatusText({
  status,
  isOpen,
  currentPeriod,
  nextOpenTime,
  nextCloseTime,
}: Partial<OpeningStatus>): StatusText | undefined {
  if (status === STATUS.UNKNOWN) return undefined;
  if (currentPeriod?.is24Hours) return { key: 'places.detail.open24Hours' };
  if (isOpen) {
    return nextCloseTime
      ? { key: 'places.detail.closesAt', params: { time: timeOf(nextCloseTime) } }
      : { key: 'places.detail.openNow' };
  }
  return nextOpenTime
    ? { key: 'places.detail.opensAt', params: { time: timeOf(nextOpenTime) } }
    : { key: 'places.detail.closedNow' };
}

/** The same with the weekday when the place opens on another day: "Opens at 10:00" on a Saturday night is no Monday. */
export function getOpeningStatusTextWithDay(status: OpeningStatus): StatusText | undefined {
  const { isOpen, nextOpenTime, opensAnotherDay } = status;
  if (isOpen || !nextOpenTime || !opensAnotherDay) return getOpeningStatusText(status);
  const day = formatDateTime(nextOpenTime).format('dddd');
  return { key: 'places.detail.opensOn', params: { day, time: timeOf(nextOpenTime) } };
}
