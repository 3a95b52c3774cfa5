/** When an order can be had at a place, day by day: special days count as well as usual ones. */
import { readClock } from '@/core/time/timeZone';
import type { Place } from '@/data/records/places/place';
import { getPeriodsForDate, selectFulfillmentHours, toHoursFulfillmentType } from '@/places/openingHours';
import type { FulfillmentType } from '../../vocabulary';

/** Where nobody says when. */
const USUAL = {
  periods: [0, 1, 2, 3, 4, 5, 6].map((day) => ({ open: { day, time: 900 }, close: { day, time: 1800 } })),
  specific: [],
};
/** The place may be a day ahead of the phone, or behind it. */
const MARGIN_DAYS = 2;

export function availabilityOf(place: Place | undefined, type: FulfillmentType, days: number) {
  const kind = toHoursFulfillmentType(type);
  const hours = place && selectFulfillmentHours(place, kind);
  if (!place || !(hours?.periods?.length || hours?.specific?.length)) return USUAL;
  const timeZone = place.locale?.timeZone ?? undefined;
  const today = readClock(new Date(), timeZone).startOf('day');
  const specific = Array.from({ length: days + MARGIN_DAYS }, (_, index) => today.add(index, 'day')).flatMap((day) => {
    const periods = getPeriodsForDate(place, day.toDate(), kind, timeZone);
    return periods.length > 0 ? [{ date: day.format('YYYY-MM-DD'), periods }] : [];
  });
  return { periods: [], specific };
}
