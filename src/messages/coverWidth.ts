import { NARROW_SPACING, NARROW_WINDOW, SPACING } from '@/shared/ui/theme/tokens';

/** Wider covers would be higher than a phone that lies on its side. */
const WIDEST = 480;

/** Of a message's cover in a list, between the margins that all screens have. */
export function coverWidthIn(windowWidth: number): number {
  const { xl } = windowWidth < NARROW_WINDOW ? NARROW_SPACING : SPACING;
  return Math.min(windowWidth - 2 * xl, WIDEST);
}
