import { readTime } from './readTime';

type Bound = Date | string | number | null | undefined;

/** Milliseconds since the epoch. Dates also come from the server, as text; one that can't be read limits nothing. */
const instantOf = (bound: Bound): number => (bound ? readTime(bound) : Number.NaN);

/** Whether something with an optional first and last moment counts now. The last one is outside. */
export function isWithinActiveWindow(
  { startTime, endTime }: { readonly startTime?: Bound; readonly endTime?: Bound },
  now: number = Date.now(),
): boolean {
  return !(now < instantOf(startTime)) && !(now >= instantOf(endTime));
}
