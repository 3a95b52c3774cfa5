import { holdOf } from './readings';
import { Hold } from './types';

it.each([
  { reading: { x: 0, y: 0.98, z: 0.1 }, hold: Hold.PORTRAIT, why: 'upright' },
  { reading: { x: 0.1, y: 0.75, z: 0.65 }, hold: Hold.PORTRAIT, why: 'leaning back in a hand' },
  { reading: { x: 0, y: -0.98, z: 0 }, hold: Hold.UPSIDE_DOWN, why: 'on its head' },
  { reading: { x: -0.97, y: 0.05, z: 0.2 }, hold: Hold.LANDSCAPE_RIGHT, why: 'turned clockwise: its left edge is up' },
  { reading: { x: 0.97, y: -0.05, z: 0.2 }, hold: Hold.LANDSCAPE_LEFT, why: 'turned counter-clockwise' },
  { reading: { x: 0, y: 0.1, z: 0.99 }, hold: Hold.FACE_UP, why: 'on the table' },
  { reading: { x: 0, y: 0.1, z: -0.99 }, hold: Hold.FACE_DOWN, why: 'on its face' },
  { reading: { x: 0.6, y: 0.6, z: 0.5 }, hold: null, why: 'on its way' },
])('is $hold $why', ({ reading, hold }) => {
  expect(holdOf(reading)).toBe(hold);
});
