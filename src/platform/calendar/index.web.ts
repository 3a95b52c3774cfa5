/** A browser has no calendar: this plays one, which the console and tests can read. */
import { onReset } from '../standIns/resets';
import type { Calendar, CalendarEvent, NewCalendarEvent } from './types';

const CALENDAR_ID = 'calendar';

interface KeptEvent extends CalendarEvent, Pick<NewCalendarEvent, 'alarms' | 'recurrence' | 'timeZone'> {}

const events = new Map<string, KeptEvent>();
const openedTimes: Date[] = [];
let count = 0;

export const calendar: Calendar = {
  list: async () => [{ id: CALENDAR_ID, isPrimary: true }],
  async add(calendarId, { startDate, endDate, allDay = false, location = '', notes = '', ...event }) {
    if (calendarId !== CALENDAR_ID) throw new Error('No such calendar');
    const id = `event-${++count}`;
    const times = { startDate: startDate.toISOString(), endDate: endDate.toISOString() };
    events.set(id, { ...event, ...times, id, calendarId, allDay, location, notes });
    return id;
  },
  find: async (eventId) => events.get(eventId) ?? null,
  remove: async (eventId) => events.delete(eventId),
  openAt: async (time) => {
    openedTimes.push(time);
  },
};

export const calendarControls = {
  calendarEvents: (): KeptEvent[] => [...events.values()],
  openedCalendarTimes: openedTimes as readonly Date[],
};

onReset(() => {
  events.clear();
  openedTimes.length = 0;
});
