import { CARD_ASPECT_RATIO, type Size } from '@/cards/cardGeometry';
import type { Theme } from '@/shared/ui/theme/theme';

const FEATURED_WIDTH = 0.72;
const TILE = { least: 120, most: 200, perWindow: 2.8 };

/** The row that the library opens with: the first card at the margin, the others in the middle of the screen. */
export function getFeaturedCardMetrics(windowWidth: number, { spacing }: Pick<Theme, 'spacing'>) {
  const width = windowWidth * FEATURED_WIDTH;
  const centerInset = (windowWidth - width) / 2;
  return {
    slot: { width, height: Math.floor(width / CARD_ASPECT_RATIO) },
    leftPadding: spacing.xl,
    rightPadding: Math.max(centerInset, spacing.xl),
    gap: spacing.md,
    centerInset,
  };
}

export function getSnapOffsets(count: number, metrics: ReturnType<typeof getFeaturedCardMetrics>): number[] {
  const { slot, leftPadding, gap, centerInset } = metrics;
  return Array.from({ length: count }, (_, place) =>
    place === 0 ? 0 : Math.max(0, leftPadding + place * (slot.width + gap) - centerInset),
  );
}

/** A card in the row of a category. */
export function getTileSize(windowWidth: number): Size {
  const width = Math.round(Math.min(TILE.most, Math.max(TILE.least, windowWidth / TILE.perWindow)));
  return { width, height: Math.round(width / CARD_ASPECT_RATIO) };
}
