/** What orders take out of a bag that several phones fill, and of which one may have heard of them late. */

/** Of a bag or an order. */
export interface Line {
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

/** How many stay of a line when those are ordered: what somebody has added to it since. */
export function leftBy(ordered: readonly Line[]): (line: Line) => number {
  const taken = new Map<string, number>();
  for (const line of ordered) {
    const key = keyOfLine(line);
    taken.set(key, (taken.get(key) ?? 0) + Number(line.quantity));
  }
  return (line) => Math.max(0, Number(line.quantity) - (taken.get(keyOfLine(line)) ?? 0));
}
