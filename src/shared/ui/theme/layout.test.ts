import {
  getBottomInsetPadding,
  getBottomSheetFooterStyles,
  getElementBlurType,
  getModalCardSize,
  getModalWidth,
  isLightBlurType,
} from './layout';
import { THEMES } from './theme';

it.each([
  [300, 280],
  [390, 342],
  [1024, 420],
])('a modal in a window %i wide is %i wide', (windowWidth, width) => {
  expect(getModalWidth(windowWidth, 24)).toBe(width);
});

it('reduces modal cards', () => {
  expect(getModalCardSize(390, 24, true)).toBeCloseTo(307.8);
  expect(getModalCardSize(390, 24, false)).toBe(342);
});

it('keeps content above the bottom edge', () => {
  expect(getBottomInsetPadding(0, 24)).toBe(24);
  expect(getBottomInsetPadding(34, 24)).toBe(42);
  const { footerStyle, footerReserve } = getBottomSheetFooterStyles(THEMES.dark, 0);
  expect(footerReserve).toBe(footerStyle.paddingBottom + THEMES.dark.spacing.lg + 48);
});

it('gives dark materials to the dark mode only', () => {
  expect(isLightBlurType(getElementBlurType('dark'))).toBe(false);
  expect(isLightBlurType(getElementBlurType(undefined))).toBe(true);
});
