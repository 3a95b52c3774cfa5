import { TOOLBAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import { getSpacer, widthOfGroup, widthOfRow } from './toolbarLayout';

const { HEIGHT, GROUP_GAP, GROUP_SPACING } = TOOLBAR_CONSTANTS;

it.each([
  { left: 1, right: 3, spacer: 2 * HEIGHT },
  { left: 2, right: 3, spacer: HEIGHT + GROUP_SPACING },
  { left: 2, right: 2, spacer: 0 },
  { left: 3, right: 1, spacer: -2 * HEIGHT },
  { left: 1, right: 0, spacer: 0 },
])('balances $left buttons at the left and $right at the right', ({ left, right, spacer }) => {
  expect(getSpacer(left, right, HEIGHT)).toBe(spacer);
});

it('centres the middle group between one button and several', () => {
  const leftSide = getSpacer(1, 3, HEIGHT) + GROUP_GAP + widthOfGroup(1, HEIGHT);
  expect(leftSide).toBe(widthOfGroup(3, HEIGHT));
});

it('has room for six buttons on a phone 360 points wide', () => {
  expect(widthOfRow([1, 4, 1].map((count) => widthOfGroup(count, HEIGHT)))).toBeLessThanOrEqual(360);
});
