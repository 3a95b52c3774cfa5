import type { NewCalendarEvent } from './types';

const midnight = (date: Date, daysLater = 0): Date =>
  new Date(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate() + daysLater));

/**
 * Android counts whole days from midnight to midnight in Greenwich and cuts off the rest: east of it, an event would
 * stand on the day before. It has no field for a link.
 */
export function toAndroidEvent({
  url,
  ...event
}: NewCalendarEvent): NewCalendarEvent & { readonly endTimeZone?: string } {
  const { startDate, endDate, allDay } = event;
  const described = { ...event, notes: [event.notes, url].filter(Boolean).join('\n') };
  if (!allDay) return described;
  const isNextDay = endDate > startDate && endDate.getHours() + endDate.getMinutes() === 0;
  const days = { startDate: midnight(startDate), endDate: midnight(endDate, isNextDay ? 0 : 1) };
  return { ...described, ...days, timeZone: 'UTC', endTimeZone: 'UTC' };
}
