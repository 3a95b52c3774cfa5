import {
  createEventAsync,
  deleteEventAsync,
  EntityTypes,
  type Event,
  type Frequency,
  getCalendarsAsync,
  getDefaultCalendarAsync,
  getEventAsync,
  getEventsAsync,
} from 'expo-calendar/legacy';
import { Linking, Platform } from 'react-native';
import { toAndroidEvent } from './androidEvent';
import type { Calendar, CalendarEvent, NewCalendarEvent } from './types';

const isIphone = Platform.OS === 'ios';
/** An iPhone counts seconds from the beginning of 2001. */
const APPLE_EPOCH = Date.UTC(2001, 0, 1);

/** Its calendar counts both days of an event that ends at midnight. */
const toIphoneEvent = (event: NewCalendarEvent): NewCalendarEvent =>
  event.allDay && event.endDate > event.startDate
    ? { ...event, endDate: new Date(event.endDate.getTime() - 1) }
    : event;

const toIso = (time: string | Date): string => new Date(time).toISOString();

const toEvent = ({
  id,
  calendarId,
  title,
  startDate,
  endDate,
  allDay,
  location,
  notes,
  url,
}: Event): CalendarEvent => ({
  id,
  calendarId,
  title,
  startDate: toIso(startDate),
  endDate: toIso(endDate),
  allDay,
  location: location ?? '',
  notes: notes ?? '',
  url,
});

/** Android keeps no end of an event that repeats for ever: its first occurrence has one. */
async function addEnd(event: Event): Promise<Event> {
  if (event.endDate) return event;
  const start = new Date(event.startDate);
  const then = await getEventsAsync([event.calendarId], start, new Date(start.getTime() + 1000));
  return { ...event, endDate: then.find(({ id }) => id === event.id)?.endDate ?? start };
}

/** The library fails on an iPhone that has none. */
const findDefaultCalendar = (): Promise<string | undefined> =>
  getDefaultCalendarAsync().then(
    ({ id }) => id,
    () => undefined,
  );

async function find(eventId: string): Promise<CalendarEvent | null> {
  // The library fails for an event that is gone.
  const event = await getEventAsync(eventId).catch(() => null);
  return event && toEvent(await addEnd(event));
}

export const calendar: Calendar = {
  async list() {
    const writable = (await getCalendarsAsync(EntityTypes.EVENT)).filter((known) => known.allowsModifications);
    // Android knows a primary calendar for each account and may name none; the first will do.
    const primary = isIphone ? await findDefaultCalendar() : writable.find((known) => known.isPrimary)?.id;
    const chosen = primary ?? writable[0]?.id;
    return writable.map(({ id }) => ({ id, isPrimary: id === chosen }));
  },
  add(calendarId, given) {
    const { recurrence, alarms = [], ...event } = isIphone ? toIphoneEvent(given) : toAndroidEvent(given);
    return createEventAsync(calendarId, {
      ...event,
      alarms: alarms.map((minutes) => ({ relativeOffset: -minutes })),
      recurrenceRule: recurrence && { ...recurrence, frequency: recurrence.frequency as Frequency },
    });
  },
  find,
  async remove(eventId) {
    if (!(await find(eventId))) return false;
    await deleteEventAsync(eventId);
    return true;
  },
  async openAt(time) {
    const address = isIphone
      ? `calshow:${(time.getTime() - APPLE_EPOCH) / 1000}`
      : `content://com.android.calendar/time/${time.getTime()}`;
    await Linking.openURL(address);
  },
};
