import { placeCrop } from './placeCrop';

const PHOTO = { width: 400, height: 200 };
const SIZE = { width: 100, height: 60 };
const MIDDLE = { x: 200, y: 100 };

it.each([
  ['the middle', { centre: MIDDLE }, { originX: 150, originY: 70 }],
  ['a corner of a larger picture', { centre: { x: 50, y: 30 }, scale: 2 }, { originX: 50, originY: 30 }],
  [
    'a part of one that lies on its side',
    { centre: { x: 300, y: 100 }, rotate: Math.PI / 2 },
    { originX: 50, originY: 270 },
  ],
  ['no more than there is', { centre: { x: 380, y: 10 } }, { originX: 330, originY: 0, width: 70, height: 40 }],
])('cuts out %s', (_what, placed, expected) => {
  expect(placeCrop(PHOTO, { source: '', size: SIZE, format: 'jpeg', ...placed })).toEqual({ ...SIZE, ...expected });
});
