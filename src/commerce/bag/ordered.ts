/** What orders take out of a bag that several phones fill, and of which one may have heard of them late. */
import { objectsIn, type PlainObject } from '@/core/util/objects';

/** Of a bag or an order. */
interface Line {
  readonly id?: unknown;
  readonly quantity?: unknown;
  readonly begunAt?: unknown;
  readonly modifiedAt?: unknown;
}

/** Since when it lies in the bag, however often it was changed there. */
export const beganAt = <Time>({ begunAt, modifiedAt }: { readonly begunAt?: Time; readonly modifiedAt?: Time }) =>
  begunAt ?? modifiedAt;

/** Orders take lines over as they are. The same thing put into the bag again is another line. */
export const keyOfLine = (line: Line): string => JSON.stringify([line.id, beganAt(line)]);

/**
 * How many the orders have left of a line. What somebody has added to it since stays, and so does a line that doesn't
 * say when it came in: nobody knows whether it is what was ordered.
 */
export function leftBy(
  orders: ReadonlyArray<PlainObject | { readonly items: readonly Line[] }>,
): (line: Line) => number {
  const taken = new Map<string, number>();
  for (const item of orders.flatMap(({ items }) => objectsIn(items))) {
    const key = keyOfLine(item);
    taken.set(key, (taken.get(key) ?? 0) + Number(item.quantity));
  }
  const takenOf = (line: Line): number => (beganAt(line) ? (taken.get(keyOfLine(line)) ?? 0) : 0);
  return (line) => Math.max(0, Number(line.quantity) - takenOf(line));
}
