import { cropOfScene, drawScene, newScene, readCrop, readRatio, sceneOfCrop, validateImageDimensions } from './crop';
import {
  cover,
  fitFrame,
  followFingers,
  type Handle,
  type Point,
  pullFrame,
  reachOf,
  type Scene,
  settle,
  turnBy,
  turnScene,
} from './scene';

const ROOM = { width: 390, height: 600 };
const PHOTO = { width: 4032, height: 3024 };
const QUARTER = Math.PI / 2;

/** Where a point of the picture, counted from its middle, lies in the room. */
function placeOf({ x, y, scale, rotation }: Scene, point: Point): Point {
  const [sin, cos] = [Math.sin(rotation), Math.cos(rotation)];
  return { x: x + (point.x * cos - point.y * sin) * scale, y: y + (point.x * sin + point.y * cos) * scale };
}

function pointUnder({ x, y, scale, rotation }: Scene, place: Point): Point {
  const [sin, cos] = [Math.sin(rotation), Math.cos(rotation)];
  const [dx, dy] = [place.x - x, place.y - y];
  return { x: (dx * cos + dy * sin) / scale, y: (dy * cos - dx * sin) / scale };
}

function expectFilled(scene: Scene, picture = PHOTO): void {
  for (const x of [scene.left, scene.right]) {
    for (const y of [scene.top, scene.bottom]) {
      const point = pointUnder(scene, { x, y });
      expect(Math.abs(point.x)).toBeLessThanOrEqual(picture.width / 2 + 0.01);
      expect(Math.abs(point.y)).toBeLessThanOrEqual(picture.height / 2 + 0.01);
    }
  }
}

it.each([
  { ratio: 1.6, room: ROOM, size: { width: 310, height: 193.75 } },
  { ratio: 1, room: ROOM, size: { width: 310, height: 310 } },
  { ratio: 10 / 16, room: { width: 390, height: 500 }, size: { width: 262.5, height: 420 } },
  { ratio: 0.01, room: ROOM, size: { width: 56, height: 520 } },
  { ratio: 99, room: { width: 100, height: 90 }, size: { width: 56, height: 56 } },
])('fits a frame of $ratio into $room', ({ ratio, room, size }) => {
  const { width, height } = fitFrame(ratio, room);
  expect([width, height]).toEqual([expect.closeTo(size.width), expect.closeTo(size.height)]);
});

it('keeps what two fingers hold under them, however they move', () => {
  const start = { ...newScene(PHOTO, 1, ROOM), x: 31, y: -12, rotation: 0.3 };
  const from = [
    { x: -60, y: 20 },
    { x: 70, y: -35 },
  ];
  const to = [
    { x: -120, y: -40 },
    { x: 95, y: 60 },
  ];
  const reach = reachOf(PHOTO, { width: 310, height: 310 });
  const moved = followFingers(start, from, to, reach);
  from.forEach((finger, index) => {
    const place = placeOf(moved, pointUnder(start, finger));
    expect(place).toEqual({ x: expect.closeTo(to[index]?.x ?? 0), y: expect.closeTo(to[index]?.y ?? 0) });
  });
  const straight = followFingers(start, from, to, { ...reach, canTurn: false });
  expect(straight.rotation).toBe(start.rotation);
});

it('fills the frame after whatever people do, and leaves alone what fills it', () => {
  let seed = 7;
  const random = (least: number, most: number) => {
    seed = (seed * 16807) % 2147483647;
    return least + (seed / 2147483647) * (most - least);
  };
  const start = newScene(PHOTO, 1.6, ROOM);
  for (let round = 0; round < 300; round += 1) {
    const wild = {
      ...start,
      x: random(-900, 900),
      y: random(-900, 900),
      scale: random(0.02, 2),
      rotation: random(-9, 9),
    };
    const rest = settle(wild, PHOTO, ROOM);
    expectFilled(rest);
    const again = settle(rest, PHOTO, ROOM);
    for (const name of ['x', 'y', 'scale', 'rotation'] as const) expect(again[name]).toBeCloseTo(rest[name], 4);
    expectFilled(turnScene(rest, PHOTO));
  }
});

it.each<{ handle: Handle; by: Point; isFree: boolean }>([
  { handle: { across: 1, down: 1 }, by: { x: -150, y: -20 }, isFree: false },
  { handle: { across: -1, down: -1 }, by: { x: -400, y: -400 }, isFree: false },
  { handle: { across: -1, down: 0 }, by: { x: 900, y: 5 }, isFree: true },
  { handle: { across: 0, down: 1 }, by: { x: 3, y: 900 }, isFree: true },
  { handle: { across: 1, down: -1 }, by: { x: -900, y: -900 }, isFree: true },
])('pulls the frame at $handle by $by and grows what is left into the room', ({ handle, by, isFree }) => {
  const start = newScene(PHOTO, 1, ROOM);
  const pulled = pullFrame(start, handle, by, ROOM, isFree, PHOTO);
  expectFilled(pulled);
  const [width, height] = [pulled.right - pulled.left, pulled.bottom - pulled.top];
  expect(Math.min(width, height)).toBeGreaterThanOrEqual(56 - 0.01);
  expect(Math.max(pulled.right, -pulled.left)).toBeLessThanOrEqual(ROOM.width / 2 - 12);
  expect(Math.max(pulled.bottom, -pulled.top)).toBeLessThanOrEqual(ROOM.height / 2 - 12);
  if (!isFree) expect(width / height).toBeCloseTo(1);
  const rest = settle(pulled, PHOTO, ROOM);
  expect((rest.right - rest.left) / (rest.bottom - rest.top)).toBeCloseTo(width / height);
  // The same corner of the picture is in the same corner of the frame.
  const before = pointUnder(pulled, { x: pulled.left, y: pulled.top });
  const after = pointUnder(rest, { x: rest.left, y: rest.top });
  expect([after.x, after.y]).toEqual([expect.closeTo(before.x, 0), expect.closeTo(before.y, 0)]);
});

it('finds the place again from which a picture was cut, also in the smaller copy that the server keeps', () => {
  const scene = cover({ ...newScene(PHOTO, 1.6, ROOM), x: 40, y: -25, scale: 0.2, rotation: QUARTER }, PHOTO);
  const full = { width: 2500, height: 1875 };
  const crop = cropOfScene(scene, PHOTO, full);
  expect(crop).toMatchObject({ image: full, rotate: expect.closeTo(QUARTER) });
  const found = sceneOfCrop(readCrop(JSON.parse(JSON.stringify(crop))) ?? crop, full, ROOM);
  expect(found.x).toBeCloseTo(scene.x, 0);
  expect(found.y).toBeCloseTo(scene.y, 0);
  expect(found.scale * full.width).toBeCloseTo(scene.scale * PHOTO.width, -1);
});

it('takes no crop from data that names none', () => {
  const size = { width: 0, height: 0 };
  for (const data of [undefined, null, {}, { size, image: size }, { size: { width: 3, height: 'x' } }]) {
    expect(readCrop(data)).toBeUndefined();
  }
  expect(['16:10', '0:1', 'abc', undefined].map(readRatio)).toEqual([1.6, 1, 1, 1]);
});

it('draws from the file what lies in the frame of a turned picture', () => {
  const picture = { uri: 'x', width: 4032, height: 3024 };
  const scene = { ...newScene(picture, 1, ROOM), x: 50, y: 0, rotation: QUARTER };
  const { centre, rotate, scale, size } = drawScene(scene, picture, 2);
  // To the left in the picture is down in its file.
  expect(centre).toEqual({ x: expect.closeTo(2016), y: expect.closeTo(1512 + 50 / scene.scale) });
  expect([rotate, scale, size]).toEqual([QUARTER, expect.closeTo(2 * scene.scale), { width: 620, height: 620 }]);
});

it('takes no picture that a phone could not hold, and says why', () => {
  expect(validateImageDimensions(8192, 1)).toEqual({ isValid: true });
  expect(validateImageDimensions(9000, 6000)).toEqual({
    ...{ isValid: false, code: 'IMAGE_EDITOR_IMAGE_TOO_LARGE' },
    error: 'Image dimensions too large (9000×6000). Maximum: 8192px',
  });
  for (const side of [0, -1, Number.NaN, Number.POSITIVE_INFINITY]) {
    expect(validateImageDimensions(10, side)).toMatchObject({ isValid: false, error: 'Invalid image file' });
  }
});

it('turns a picture about the middle of its frame, wherever that has been pulled', () => {
  const scene = { ...newScene(PHOTO, 1, ROOM), x: 40, y: -25, rotation: 0.2, right: 60, top: -30 };
  const middle = { x: (scene.left + scene.right) / 2, y: (scene.top + scene.bottom) / 2 };
  const turned = turnBy(scene, 1.1);
  const [before, after] = [pointUnder(scene, middle), pointUnder(turned, middle)];
  expect([after.x, after.y, turned.rotation]).toEqual([before.x, before.y, 1.3].map((value) => expect.closeTo(value)));
});
