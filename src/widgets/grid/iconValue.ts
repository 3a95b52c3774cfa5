import { formatNumber } from '@/core/money/money';

/** Cut, not rounded: nobody has more points than they have. */
const inUnits = (value: number, unit: number, decimals: number): number =>
  Math.floor((value / unit) * 10 ** decimals) / 10 ** decimals;

/** Short enough for a circle of a few points: 9,999, 12.3K, 1.23M. */
export function formatIconValue(value: number | string): string {
  if (typeof value === 'string') return value;
  const size = Math.abs(value);
  if (size >= 1_000_000) return `${inUnits(value, 1_000_000, 2)}M`;
  if (size >= 10_000) return `${inUnits(value, 1000, 1)}K`;
  return formatNumber(value, 'en-US', { maximumFractionDigits: 3 });
}
