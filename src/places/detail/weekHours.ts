/** The hours of a week in as few lines as say it all: days that follow each other and are alike share one. */

import { translate } from '@/core/i18n/translate';
import type { OpeningHours } from '@/data/records/places/place';
import { formatOpeningTimes, getOpeningTimes } from '../hoursEditor/openingTimes';
import { nameOfDay } from '../hoursEditor/schedule';

interface WeekRow {
  readonly label: string;
  /** None when the place is closed. */
  readonly times: readonly string[];
}

const WEEK = [1, 2, 3, 4, 5, 6, 7];

export function getWeekRows(hours: OpeningHours | null | undefined): WeekRow[] {
  if (!hours?.periods?.length) return [];
  const days = WEEK.map((day) => ({ day, times: getOpeningTimes(hours, day).map(formatOpeningTimes) }));
  const runs: Array<{ from: number; to: number; times: string[] }> = [];
  for (const { day, times } of days) {
    const last = runs.at(-1);
    if (last && last.times.join() === times.join()) last.to = day;
    else runs.push({ from: day, to: day, times });
  }
  const nameOf = (from: number, to: number): string => {
    if (to - from === WEEK.length - 1) return translate('places.openingHours.everyDay');
    return from === to ? nameOfDay(from) : `${nameOfDay(from)}-${nameOfDay(to)}`;
  };
  return runs.map(({ from, to, times }) => ({ label: nameOf(from, to), times }));
}
