/** How far a place is, and how long the way there takes, in words. */
import type { Translate } from '@/core/i18n/translate';

const MINUTE = 60;
const HOUR = 60;
const KILOMETRE = 1000;

/** Rounded up, since nobody minds being early: by the minute within an hour, then by half hours. */
export function formatDuration(seconds: number, t: Translate): string {
  const minutes = Math.max(1, Math.ceil(seconds / MINUTE));
  if (minutes <= HOUR) return t('places.eta.duration', { count: minutes });
  const past = minutes % HOUR;
  const halves = past <= 15 ? 0 : past <= 45 ? 0.5 : 1;
  return t('duration.hour', { count: Math.floor(minutes / HOUR) + halves });
}

export function formatDistance(metres: number, t: Translate): string {
  return metres < KILOMETRE
    ? t('places.eta.meters', { value: Math.round(metres) })
    : t('places.eta.kilometers', { value: (Math.round(metres / 100) / 10).toFixed(1) });
}

/** Metres a minute on foot. */
const WALK = 50;
const LONGEST_WALK = 20;
const NEXT_DOOR = 400;

/** What a distance alone tells of the way: nothing next door, the walk, or how far it is. */
export function formatETA(metres: number | null | undefined, t: Translate): string | undefined {
  if (typeof metres !== 'number' || !Number.isFinite(metres) || metres < NEXT_DOOR) return undefined;
  const count = Math.ceil(metres / WALK);
  return count <= LONGEST_WALK ? t('places.eta.duration', { count }) : formatDistance(metres, t);
}
