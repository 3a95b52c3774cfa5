/** How many stamps stand side by side, and how big. */

export interface StampLayout {
  /** Stamps in each row, from the top. */
  readonly rows: readonly number[];
  readonly size: number;
}

export interface StampRoom {
  readonly width: number;
  readonly height: number;
  readonly gap: number;
  /** The least size, the most, and the one from which on fewer rows are better than bigger stamps. */
  readonly min: number;
  readonly max: number;
  readonly preferred: number;
}

/** They differ by one at most, and the longer ones come first. */
const rowsOf = (count: number, perRow: number): number[] => {
  const rows = Math.ceil(count / perRow);
  return Array.from({ length: rows }, (_, row) => Math.floor(count / rows) + (row < count % rows ? 1 : 0));
};

export function layOutStamps(count: number, { width, height, gap, min, max, preferred }: StampRoom): StampLayout {
  if (count <= 0) return { rows: [], size: 0 };
  const shareOf = (length: number, stamps: number): number => (length - (stamps - 1) * gap) / stamps;
  const layouts = Array.from({ length: count }, (_, index) => {
    const rows = rowsOf(count, Math.ceil(count / (index + 1)));
    return { rows, size: Math.min(shareOf(width, rows[0] ?? 1), shareOf(height, rows.length), max) };
  });
  const biggest = layouts.reduce((best, layout) => (layout.size > best.size ? layout : best));
  const best = layouts.find(({ size }) => size >= preferred) ?? biggest;
  if (best.size >= min) return best;
  // So many that the page has to scroll.
  const perRow = Math.max(1, Math.floor((width + gap) / (min + gap)));
  return { rows: rowsOf(count, perRow), size: Math.min(Math.max(min, shareOf(width, perRow)), max) };
}
