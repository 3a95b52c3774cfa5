import { standIns } from '@/platform/standIns';
import { addCalendarEvent, findCalendars, getCalendarEvent, removeCalendarEvent } from './calendarEvents';

afterEach(() => standIns.reset());

const times = { startDate: '2026-03-01T18:00:00.000Z', endDate: '2026-03-01T20:00:00.000Z' };

it('keeps an event until it is removed', async () => {
  const event = await addCalendarEvent('Gala', { ...times, location: 'Old Pier 4', notes: 'Row 7' });
  expect(event).toMatchObject({ ...times, title: 'Gala', location: 'Old Pier 4', notes: 'Row 7', allDay: false });
  const id = event?.id ?? '';
  expect(await getCalendarEvent(id)).toEqual(event);
  expect(await removeCalendarEvent(id)).toBe(true);
  expect(await removeCalendarEvent(id)).toBe(false);
  expect(await getCalendarEvent(id)).toBeNull();
});

it('reads the alarms that screens and pages write', async () => {
  const alarms = [{ relativeOffset: -60 }, { date: -15 }, { date: '2026-03-01T09:00:00.000Z' }, { date: 'soon' }, null];
  await addCalendarEvent('Gala', { ...times, alarms, recurrenceRule: { frequency: 'weekly', interval: 2 } });
  expect(standIns.calendarEvents()).toMatchObject([
    { alarms: [60, 15, 540], recurrence: { frequency: 'weekly', interval: 2 } },
  ]);
});

it.each([
  { why: 'no start', details: {}, reason: 'an event needs a start date' },
  { why: 'an unreadable start', details: { startDate: 'soon' }, reason: 'an event needs a start date' },
  { why: 'a calendar that is gone', details: { ...times, calendarId: 'old' }, reason: 'No such calendar' },
])('refuses an event with $why', async ({ details, reason }) => {
  await expect(addCalendarEvent('Gala', details)).rejects.toThrow(`Failed to add calendar event: ${reason}`);
  expect(standIns.calendarEvents()).toEqual([]);
});

it('puts an event into the calendar that somebody chose', async () => {
  const [chosen] = await findCalendars();
  expect(await addCalendarEvent('Gala', { ...times, calendarId: chosen?.id })).toMatchObject({
    calendarId: chosen?.id,
  });
});
