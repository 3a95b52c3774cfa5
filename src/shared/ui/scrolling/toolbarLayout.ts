/**
 * How wide the pills of a toolbar are, and what keeps the middle one in the middle of the screen
 * when the outer two have different numbers of buttons.
 */
import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';

export type ToolbarPosition = 'left' | 'center' | 'right';

const { GROUP_GAP, GROUP_SPACING } = TOOLBAR_CONSTANTS;

export function widthOfGroup(itemCount: number, toolbarHeight: number): number {
  return itemCount * toolbarHeight + (itemCount > 1 ? 2 * GROUP_SPACING : 0);
}

/** The room that stays free beside the left group (above 0) or the right one (below 0). */
export function getSpacer(leftCount: number, rightCount: number, toolbarHeight: number): number {
  const difference = rightCount - leftCount;
  // With one side alone nothing is between two others: the groups that there are stand in the middle together.
  if (difference === 0 || leftCount === 0 || rightCount === 0) return 0;
  const extra = leftCount > 1 && rightCount > 1 ? GROUP_SPACING : 0;
  return Math.sign(difference) * (Math.abs(difference) * toolbarHeight + extra);
}

/** What the groups take of a row, with the gaps between and beside them. */
export function widthOfRow(groupWidths: readonly number[]): number {
  const shown = groupWidths.filter((width) => width > 0);
  return shown.reduce((sum, width) => sum + width + GROUP_GAP, GROUP_GAP);
}

/** The middle group's room when both sides are as wide as one button, whether they are there or not. */
export const widthOfMiddle = (rowWidth: number, toolbarHeight: number): number =>
  rowWidth - 4 * GROUP_GAP - 2 * toolbarHeight;
