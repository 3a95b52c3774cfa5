import { getCodeBox, getScanBox } from './frameGeometry';

const VIEW = { width: 400, height: 800 };

it.each([
  {
    what: 'a picture wider than the view, cut off on the left and right',
    frame: { x: 450, y: 400, width: 100, height: 200, cameraFrame: { width: 1000, height: 1000 } },
    box: { x: 160, y: 320, width: 80, height: 160 },
  },
  {
    what: 'a picture higher than the view, cut off above and below',
    frame: { x: 0, y: 750, width: 100, height: 100, cameraFrame: { width: 400, height: 1600 } },
    box: { x: 0, y: 350, width: 100, height: 100 },
  },
  {
    what: 'a code too small for the marks, around its middle',
    frame: { x: 190, y: 390, width: 20, height: 20, cameraFrame: VIEW },
    box: { x: 182, y: 382, width: 36, height: 36 },
  },
])('finds a code on the screen in $what', ({ frame, box }) => {
  expect(getCodeBox(frame, VIEW)).toEqual(box);
});

it('swings between the shapes of both kinds of codes', () => {
  expect(getScanBox(VIEW, 0)).toEqual({ x: 30, y: 332, width: 340, height: 136 });
  expect(getScanBox(VIEW, 100)).toEqual({ x: 80, y: 280, width: 240, height: 240 });
});
