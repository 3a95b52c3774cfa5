import { layOutPill } from './swipeGeometry';

const swipe = { rowHeight: 80, actionWidth: 80, fullSwipe: 234 };

it.each([
  {
    why: 'a row nobody has measured',
    at: { ...swipe, rowHeight: 0, distance: 70 },
    pill: { areaWidth: 70, width: 50 },
  },
  { why: 'a low row', at: { ...swipe, rowHeight: 40, distance: 44 }, pill: { areaWidth: 44, width: 24, height: 24 } },
  {
    why: 'a row too low for any',
    at: { ...swipe, rowHeight: 16, distance: 40 },
    pill: { areaWidth: 40, width: 0, height: 0 },
  },
  { why: 'halfway open', at: { ...swipe, distance: 35 }, pill: { areaWidth: 70, width: 25, height: 25, opacity: 0.5 } },
  { why: 'stretched', at: { ...swipe, distance: -200 }, pill: { areaWidth: 200, width: 170, height: 50, inset: 0 } },
  { why: 'about to delete', at: { ...swipe, distance: 250 }, pill: { width: 220, height: 50, inset: 170 } },
  {
    why: 'dragged too far where only the button deletes',
    at: { ...swipe, fullSwipe: Number.POSITIVE_INFINITY, distance: 250 },
    pill: { areaWidth: 70, width: 50, inset: 0 },
  },
])('lays out the pill of $why', ({ at, pill }) => {
  expect(layOutPill(at)).toMatchObject(pill);
});

it('draws the glyph at two fifths of the pill at rest', () => {
  expect(layOutPill({ ...swipe, distance: 70 }).glyphScale * 18).toBeCloseTo(20);
});
