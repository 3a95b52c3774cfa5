import type { MorphRect } from '@/shared/ui/morph/context';
import { SIZE, SPACING } from '@/shared/ui/theme/tokens';
import {
  containFit,
  getCardDetailTargetRect,
  getCardListTargetRect,
  getCardTargetRect,
  getProfileSetupTargetRect,
} from '../cardGeometry';
import type { CardFaceImage } from './types';

const PHONE = { width: 390, height: 844 };
const slot = { x: 24, y: 100, width: 342, height: 213, borderRadius: 20 };

it.each<[Partial<CardFaceImage> | undefined, MorphRect, string]>([
  [undefined, slot, 'a card without a picture fills its slot'],
  [
    { width: 1000, height: 1000 },
    { x: 88, y: 100, width: 213, height: 213, borderRadius: 12 },
    'a square one is centred',
  ],
  [{ width: 10, height: 10 }, { x: 88, y: 100, width: 213, height: 213, borderRadius: 12 }, 'a small one grows'],
  [{ width: 1000, height: 1000, fitMode: 'cover' }, slot, 'a covering one is cut'],
  [{ width: 1012, height: 638 }, slot, 'one of plastic fills it'],
  [{ width: 0, height: 1000 }, slot, 'an unknown size counts as none'],
])('places %j at %j: %s', (image, rect) => {
  expect(getCardTargetRect(390, { x: 24, y: 100 }, image, true)).toEqual(rect);
});

it('keeps fractions of the picture, so that it lands without a jump', () => {
  const rect = getCardTargetRect(390, { x: 24, y: 100 }, { width: 1000, height: 700 }, true);
  expect(rect).toMatchObject({ x: 42, y: 100, height: 213, borderRadius: 18 });
  expect(rect.width).toBeCloseTo(304.29, 2);
});

it('leaves room above a card where the phone keeps none', () => {
  const theme = { spacing: SPACING, size: SIZE };
  expect(getCardDetailTargetRect(PHONE, 0, theme).y).toBe(SPACING.md + SIZE.headerBar);
  expect(getCardDetailTargetRect(PHONE, 47, theme).y).toBe(47 + SIZE.headerBar);
  expect(getCardListTargetRect(PHONE, 0, theme)).toMatchObject({
    x: SPACING.xl,
    y: SPACING.md + SIZE.headerBar + 18,
  });
  const profile = { x: 115, y: SPACING.md + SPACING.xxl, width: 160, height: 100, borderRadius: 9 };
  expect(getProfileSetupTargetRect(390, 0, theme)).toEqual(profile);
});

it.each([
  { width: 320, height: 568 },
  { width: 820, height: 1180 },
  { width: 700, height: 800 },
  { width: 1366, height: 768 },
])(
  'leaves two thirds of a window of $width × $height for what stands beside an open card, and keeps it in the middle',
  (window) => {
    const rect = getCardDetailTargetRect(window, 0, { spacing: SPACING, size: SIZE });
    expect(rect.height).toBeLessThanOrEqual(window.height / 3);
    expect(Math.abs(window.width - 2 * rect.x - rect.width)).toBeLessThanOrEqual(1);
  },
);

it.each([
  [[1000, 500], { width: 320, height: 200 }, [320, 160]],
  [[100, 50], { width: 320, height: 200 }, [320, 160]],
  [[100, 50], { width: 320 }, [100, 50]],
  [[1000, 500], { height: 100 }, [200, 100]],
  [[100, 50], {}, [100, 50]],
  [[0, 50], { width: 320 }, [320, 100]],
])('fits %j into %j as %j', ([width = 0, height = 0], bounds, [fittedWidth, fittedHeight]) => {
  expect(containFit({ width, height }, bounds)).toEqual({ width: fittedWidth, height: fittedHeight });
});
