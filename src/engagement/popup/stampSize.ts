/** More stamps than this are one with a number. */
export const MOST_STAMPS = 6;
const SIDE_BY_SIDE = [2, 4];

/** The side of one of so many stamps that lie in rows. */
export function getStampSize(amount: number, availableWidth: number, gap: number): number {
  if (amount === 1 || amount > MOST_STAMPS) return availableWidth / 2;
  if (SIDE_BY_SIDE.includes(amount)) return Math.min(Math.floor((availableWidth - gap) / 2), availableWidth * 0.32);
  return Math.floor((availableWidth - 2 * gap) / 3);
}
