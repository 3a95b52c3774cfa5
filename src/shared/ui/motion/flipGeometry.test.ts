import { type FlipTouch, getRotateRange, resolveDirection } from './flipGeometry';

const window = { width: 400, height: 800 };
const at = (pageX: number, pageY: number): FlipTouch => ({ nativeEvent: { pageX, pageY } });

it.each([
  { touch: undefined, containerWidth: 300, direction: 1, why: 'code turned it' },
  { touch: at(10, 10), containerWidth: 0, direction: 1, why: 'the view has no size yet' },
  { touch: at(199, 700), containerWidth: 300, direction: -1, why: 'the left half' },
  { touch: at(200, 100), containerWidth: 300, direction: 1, why: 'the right half' },
  { touch: at(10, 401), containerWidth: 300, orientationAngle: 1, direction: -1, why: 'the lower end, turned right' },
  { touch: at(10, 399), containerWidth: 300, orientationAngle: 1, direction: 1, why: 'the upper end, turned right' },
  { touch: at(390, 399), containerWidth: 300, orientationAngle: -1, direction: -1, why: 'the upper end, turned left' },
  { touch: at(390, 401), containerWidth: 300, orientationAngle: -1, direction: 1, why: 'the lower end, turned left' },
  {
    touch: { nativeEvent: { pageX: 10 } },
    containerWidth: 300,
    orientationAngle: 1,
    direction: 1,
    why: 'half a touch',
  },
])('turns by the side that was touched: $direction for $why', ({ direction, why: _, ...request }) => {
  expect(resolveDirection({ ...request, window })).toBe(direction);
});

it('goes on turning the same way when it turns back from the same side', () => {
  expect(getRotateRange(true, 1)).toEqual([0, 180]);
  // Read from the end: the progress runs back to the front.
  expect(getRotateRange(false, 1)).toEqual([360, 180]);
  expect([getRotateRange(true, -1), getRotateRange(false, -1)]).toEqual([
    [360, 180],
    [0, 180],
  ]);
});
