import type { MorphRect } from '@/shared/ui/morph/context';
import { SIZE, SPACING } from '@/shared/ui/theme/tokens';
import { getCardAddTargetRect, getCardDetailTargetRect, getCardTargetRect } from '../cardGeometry';
import type { CardFaceImage } from './types';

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
  [{ width: 0, height: 1000 }, slot, 'an unknown size counts as none'],
])('places %j at %j: %s', (image, rect) => {
  expect(getCardTargetRect(390, { x: 24, y: 100 }, image, true)).toEqual(rect);
});

it('keeps fractions of the picture, so that it lands without a jump', () => {
  const rect = getCardTargetRect(390, { x: 24, y: 100 }, { width: 1012, height: 638 }, true);
  expect(rect).toMatchObject({ x: 26, y: 100, height: 213, borderRadius: 20 });
  expect(rect.width).toBeCloseTo(337.86, 2);
});

it('leaves room above a card where the phone keeps none', () => {
  const theme = { spacing: SPACING, size: SIZE };
  expect(getCardDetailTargetRect(390, 0, theme).y).toBe(SPACING.md + SIZE.headerBar);
  expect(getCardDetailTargetRect(390, 47, theme).y).toBe(47 + SIZE.headerBar);
  expect(getCardAddTargetRect(390, 0, theme).y).toBe(SIZE.headerBar);
});
