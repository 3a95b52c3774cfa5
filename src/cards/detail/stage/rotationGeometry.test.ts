import { getLandscapePose } from './rotationGeometry';

const phone = {
  window: { width: 390, height: 844 },
  margin: 24,
  cardLayoutY: 100,
  safeAreaTop: 47,
  safeAreaBottom: 34,
};

it('fills the width of a phone with the short side of the card, in the middle of the screen', () => {
  // The card is 342 by 213, and its middle stands at 206.5.
  expect(getLandscapePose(phone)).toEqual({ scale: 1.6, shift: 422 - 206.5 });
});

it('fits the long side on a screen that is nearly square', () => {
  const { scale } = getLandscapePose({ ...phone, window: { width: 600, height: 700 } });
  expect(scale * (600 - 48)).toBeCloseTo(700 - 48);
});

it('makes room for what the phone keeps at its bottom', () => {
  expect(getLandscapePose({ ...phone, safeAreaTop: 0 }).shift).toBe(422 - 17 - 206.5);
});
