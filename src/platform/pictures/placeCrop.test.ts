import { placeCrop, placeCut } from './placeCrop';

const PHOTO = { width: 400, height: 200 };
const SIZE = { width: 100, height: 60 };
const MIDDLE = { x: 200, y: 100 };

it.each([
  ['the middle', { centre: MIDDLE }, { originX: 149, originY: 69, width: 102, height: 62 }, [1, 1]],
  [
    'a corner of a larger picture',
    { centre: { x: 50, y: 30 }, scale: 2 },
    { originX: 24, originY: 14, width: 52, height: 32 },
    [2, 2],
  ],
  [
    'a part of one that lies on its side',
    { centre: { x: 300, y: 100 }, rotate: Math.PI / 2 },
    { originX: 269, originY: 49, width: 62, height: 102 },
    [1, 1],
  ],
])('cuts out %s', (_what, placed, part, [originX, originY]) => {
  const drawing = { size: SIZE, ...placed };
  expect(placeCut(PHOTO, drawing)).toEqual(part);
  const { scale = 1, rotate = 0 } = { scale: 1, rotate: 0, ...placed };
  const [width, height] = rotate ? [part.height, part.width] : [part.width, part.height];
  const turned = { width: width * scale, height: height * scale };
  expect(placeCrop(part, turned, drawing)).toEqual({ originX, originY, ...SIZE });
});

it('never cuts beyond what the phone has drawn, however that was rounded', () => {
  const drawing = { size: { width: 333, height: 167 }, centre: MIDDLE, scale: 0.8333 };
  const part = placeCut(PHOTO, drawing);
  for (const width of [332, 333, 334]) {
    const crop = placeCrop(part, { width, height: 166 }, drawing);
    expect(crop.originX + crop.width).toBeLessThanOrEqual(width);
    expect(crop.originY + crop.height).toBeLessThanOrEqual(166);
  }
  expect(placeCrop(part, PHOTO, { ...drawing, centre: { x: 900, y: 900 } })).toMatchObject({ width: 1, height: 1 });
});
