/**
 * Events in the phone's calendar, for screens and for what pages and codes ask for: their
 * details come from outside and are read here. Whoever calls asks for the permission first.
 */
import { readTime } from '@/core/time/readTime';
import { asText, getField, getText, getValue, isError, objectsIn, type PlainObject } from '@/core/util/objects';
import { calendar } from '@/platform/calendar';
import type { CalendarEvent, NewCalendarEvent, PhoneCalendar } from '@/platform/calendar/types';

const MINUTE_MS = 60_000;
const FREQUENCIES = ['daily', 'weekly', 'monthly', 'yearly'] as const;

/**
 * As pages write it: `startDate` and `endDate` (ISO), `location`, `notes`, `url`, `allDay`, `timeZone`,
 * `recurrenceRule` {`frequency`, `interval`, `occurrence`, `endDate`}, `calendarId`, and `alarms`, each
 * with `relativeOffset` (minutes from the start, negative before it) or a `date` (the same, or ISO).
 */
type CalendarEventDetails = PlainObject;

async function failingAs<T>(failure: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (cause) {
    throw new Error(`${failure}: ${isError(cause) ? cause.message : String(cause)}`, { cause });
  }
}

function toDate(value: unknown): Date | undefined {
  const date = new Date(readTime(value));
  return Number.isNaN(date.getTime()) ? undefined : date;
}

function toMinutesBefore(alarm: PlainObject, start: Date): number | undefined {
  const offset = getField(alarm, 'relativeOffset', 'number') ?? getField(alarm, 'date', 'number');
  if (offset !== undefined) return -offset;
  const time = toDate(alarm.date);
  return time && Math.round((start.getTime() - time.getTime()) / MINUTE_MS);
}

function toRecurrence(rule: unknown): NewCalendarEvent['recurrence'] {
  const frequency = FREQUENCIES.find((known) => known === getText(rule, 'frequency'));
  if (!frequency) return undefined;
  const [interval, occurrence] = (['interval', 'occurrence'] as const).map((name) => getField(rule, name, 'number'));
  return { frequency, interval, occurrence, endDate: toDate(getValue(rule, 'endDate')) };
}

function toNewEvent(title: string, details: CalendarEventDetails): NewCalendarEvent {
  const startDate = toDate(details.startDate);
  const endDate = toDate(details.endDate) ?? startDate;
  if (!startDate || !endDate) throw new Error('an event needs a start date');
  const alarms = objectsIn(details.alarms).map((alarm) => toMinutesBefore(alarm, startDate));
  return {
    title,
    startDate,
    endDate,
    allDay: details.allDay === true,
    location: asText(details.location),
    notes: asText(details.notes),
    url: asText(details.url),
    timeZone: asText(details.timeZone),
    recurrence: toRecurrence(details.recurrenceRule),
    alarms: alarms.filter((minutes) => minutes !== undefined),
  };
}

export const findCalendars = (): Promise<PhoneCalendar[]> =>
  failingAs('Failed to find calendars', () => calendar.list());

async function getPrimaryCalendarId(): Promise<string | undefined> {
  const calendars = await findCalendars().catch(() => []);
  return calendars.find(({ isPrimary }) => isPrimary)?.id;
}

/** Answers the event as the calendar keeps it. Without a `calendarId` it goes to the primary one. */
export const addCalendarEvent = (title: string, details: CalendarEventDetails): Promise<CalendarEvent | null> =>
  failingAs('Failed to add calendar event', async () => {
    const event = toNewEvent(title, details);
    const calendarId = asText(details.calendarId) ?? (await getPrimaryCalendarId());
    if (!calendarId) throw new Error('this phone has no calendar');
    return calendar.find(await calendar.add(calendarId, event));
  });

export const getCalendarEvent = (id: string): Promise<CalendarEvent | null> =>
  failingAs('Failed to get calendar event', () => calendar.find(id));

export const removeCalendarEvent = (id: string): Promise<boolean> =>
  failingAs('Failed to remove calendar event', () => calendar.remove(id));

export const openCalendarAt = (time: Date): Promise<void> => calendar.openAt(time);
