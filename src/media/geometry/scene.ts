/**
 * Where a picture lies under the frame that cuts it out. All lengths are points from the middle of the room
 * that the editor has for both; angles are radians, clockwise. Runs on the thread that draws, too.
 */

export interface Point {
  readonly x: number;
  readonly y: number;
}

export interface Size {
  readonly width: number;
  readonly height: number;
}

export interface Scene {
  /** The picture's middle. */
  readonly x: number;
  readonly y: number;
  /** Points for each of its pixels. */
  readonly scale: number;
  readonly rotation: number;
  /** The sides of the frame, whose middle rests in the middle of the room. */
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** A corner of the frame, or the middle of a side: -1 is left or above. */
export interface Handle {
  readonly across: -1 | 0 | 1;
  readonly down: -1 | 0 | 1;
}

export const CORNERS: readonly Handle[] = [
  { across: -1, down: -1 },
  { across: 1, down: -1 },
  { across: -1, down: 1 },
  { across: 1, down: 1 },
];
export const EDGES: readonly Handle[] = [
  { across: 0, down: -1 },
  { across: 0, down: 1 },
  { across: -1, down: 0 },
  { across: 1, down: 0 },
];

/** A finger is as wide. */
const HANDLE_REACH = 56;
const LEAST_SIDE = 56;
const SAFE_MARGIN = 12;
/** Around a frame at rest, so that its handles can be reached. */
const MARGIN = SAFE_MARGIN + HANDLE_REACH / 2;
/** A pinch always turns the picture a little: up to here it is straightened again. */
const STRAIGHT_WITHIN = (4 * Math.PI) / 180;
const QUARTER = Math.PI / 2;

function clamp(value: number, least: number, most: number): number {
  'worklet';
  return Math.max(least, Math.min(most, value));
}

/** By quarters of a circle, clockwise. */
export function turnPoint({ x, y }: Point, quarters: number): Point {
  'worklet';
  const turns = ((quarters % 4) + 4) % 4;
  if (turns === 1) return { x: -y, y: x };
  if (turns === 2) return { x: -x, y: -y };
  return turns === 3 ? { x: y, y: -x } : { x, y };
}

/** The largest frame of a shape. Of shapes that would leave one side too short to hold, the nearest that doesn't. */
export function fitFrame(ratio: number, room: Size): Size {
  'worklet';
  const width = Math.max(LEAST_SIDE, Math.floor(room.width - 2 * MARGIN));
  const height = Math.max(LEAST_SIDE, Math.floor(room.height - 2 * MARGIN));
  const possible = clamp(ratio, LEAST_SIDE / height, width / LEAST_SIDE);
  return possible >= width / height ? { width, height: width / possible } : { width: height * possible, height };
}

export function frameOf({ width, height }: Size): Pick<Scene, 'left' | 'top' | 'right' | 'bottom'> {
  'worklet';
  return { left: -width / 2, top: -height / 2, right: width / 2, bottom: height / 2 };
}

/** At which a turned picture reaches into all corners of a frame. */
export function coverScale(picture: Size, frame: Size, rotation: number): number {
  'worklet';
  const sin = Math.abs(Math.sin(rotation));
  const cos = Math.abs(Math.cos(rotation));
  return Math.max(
    (frame.width * cos + frame.height * sin) / picture.width,
    (frame.width * sin + frame.height * cos) / picture.height,
  );
}

/** Enlarges and moves the picture no further than it takes to fill the frame. */
export function cover(scene: Scene, picture: Size): Scene {
  'worklet';
  const frame = { width: scene.right - scene.left, height: scene.bottom - scene.top };
  const scale = Math.max(scene.scale, coverScale(picture, frame, scene.rotation));
  const grown = scale / scene.scale;
  const sin = Math.sin(scene.rotation);
  const cos = Math.cos(scene.rotation);
  const middle = { x: (scene.left + scene.right) / 2, y: (scene.top + scene.bottom) / 2 };
  // From the picture's middle to the frame's, along the picture's own sides.
  const dx = (middle.x - scene.x) * grown;
  const dy = (middle.y - scene.y) * grown;
  const spareAcross = (picture.width * scale - frame.width * Math.abs(cos) - frame.height * Math.abs(sin)) / 2;
  const spareDown = (picture.height * scale - frame.width * Math.abs(sin) - frame.height * Math.abs(cos)) / 2;
  const across = clamp(dx * cos + dy * sin, -Math.max(0, spareAcross), Math.max(0, spareAcross));
  const down = clamp(dy * cos - dx * sin, -Math.max(0, spareDown), Math.max(0, spareDown));
  return {
    ...scene,
    scale,
    x: middle.x - (across * cos - down * sin),
    y: middle.y - (across * sin + down * cos),
  };
}

export interface Reach {
  readonly minScale: number;
  readonly maxScale: number;
  readonly canTurn: boolean;
}

/** How far a picture can be made smaller and larger in a frame, unless somebody says otherwise. */
export function reachOf(picture: Size, frame: Size, { canTurn = true, ...limits }: Partial<Reach> = {}): Reach {
  const fitting = coverScale(picture, frame, 0);
  const times = picture.width * picture.height > 1_000_000 ? 8 : 5;
  const minScale = limits.minScale ?? fitting / 2;
  const maxScale = limits.maxScale ?? Math.max(fitting, Math.min(15, Math.max(2, fitting * times)));
  return { minScale, maxScale: Math.max(minScale, maxScale), canTurn };
}

/** Whatever lay under the fingers lies under them again: one moves the picture, two also scale and turn it. */
export function followFingers(scene: Scene, from: readonly Point[], to: readonly Point[], reach: Reach): Scene {
  'worklet';
  const [from0, from1] = from;
  const [to0, to1] = to;
  if (!from0 || !to0) return scene;
  if (!from1 || !to1) return { ...scene, x: scene.x + to0.x - from0.x, y: scene.y + to0.y - from0.y };
  const before = { x: from1.x - from0.x, y: from1.y - from0.y };
  const after = { x: to1.x - to0.x, y: to1.y - to0.y };
  const spread = Math.hypot(after.x, after.y) / Math.max(1, Math.hypot(before.x, before.y));
  const scale = clamp(scene.scale * spread, reach.minScale, reach.maxScale);
  const turn = reach.canTurn
    ? Math.atan2(before.x * after.y - before.y * after.x, before.x * after.x + before.y * after.y)
    : 0;
  const dx = ((scene.x - (from0.x + from1.x) / 2) * scale) / scene.scale;
  const dy = ((scene.y - (from0.y + from1.y) / 2) * scale) / scene.scale;
  return {
    ...scene,
    scale,
    rotation: scene.rotation + turn,
    x: (to0.x + to1.x) / 2 + dx * Math.cos(turn) - dy * Math.sin(turn),
    y: (to0.y + to1.y) / 2 + dx * Math.sin(turn) + dy * Math.cos(turn),
  };
}

/** The handle under a finger. */
export function findHandle(scene: Scene, handles: readonly Handle[], { x, y }: Point): Handle | undefined {
  'worklet';
  const middle = { x: (scene.left + scene.right) / 2, y: (scene.top + scene.bottom) / 2 };
  const half = { x: (scene.right - scene.left) / 2, y: (scene.bottom - scene.top) / 2 };
  return handles.find(
    ({ across, down }) =>
      Math.abs(middle.x + across * half.x - x) <= HANDLE_REACH / 2 &&
      Math.abs(middle.y + down * half.y - y) <= HANDLE_REACH / 2,
  );
}

/** Pulls sides of the frame, which keeps its shape unless it is free. The picture always fills it. */
export function pullFrame(scene: Scene, handle: Handle, by: Point, room: Size, isFree: boolean, picture: Size): Scene {
  'worklet';
  const { across, down } = handle;
  const width = scene.right - scene.left;
  const height = scene.bottom - scene.top;
  const mostWidth = room.width / 2 - SAFE_MARGIN + (across < 0 ? scene.right : -scene.left);
  const mostHeight = room.height / 2 - SAFE_MARGIN + (down < 0 ? scene.bottom : -scene.top);
  let newWidth = width;
  let newHeight = height;
  if (isFree) {
    // Once let go, the frame grows into the room: both sides must still be long enough to hold then.
    const fitted = { width: room.width - 2 * MARGIN, height: room.height - 2 * MARGIN };
    const flattest = fitted.width / LEAST_SIDE;
    const steepest = LEAST_SIDE / fitted.height;
    if (across !== 0) newWidth = clamp(width + across * by.x, LEAST_SIDE, Math.max(LEAST_SIDE, mostWidth));
    if (down !== 0) newHeight = clamp(height + down * by.y, LEAST_SIDE, Math.max(LEAST_SIDE, mostHeight));
    if (across !== 0) newWidth = clamp(newWidth, newHeight * steepest, newHeight * flattest);
    else newHeight = clamp(newHeight, newWidth / flattest, newWidth / steepest);
  } else {
    const ratio = width / height;
    const wider = across * by.x;
    const higher = down * by.y * ratio;
    const grown = width + (Math.abs(wider) > Math.abs(higher) ? wider : higher);
    newWidth = clamp(grown, LEAST_SIDE * Math.max(1, ratio), Math.min(mostWidth, mostHeight * ratio));
    newHeight = newWidth / ratio;
  }
  const pulled = {
    ...scene,
    left: across < 0 ? scene.right - newWidth : scene.left,
    right: across < 0 ? scene.right : scene.left + newWidth,
    top: down < 0 ? scene.bottom - newHeight : scene.top,
    bottom: down < 0 ? scene.bottom : scene.top + newHeight,
  };
  return cover(pulled, picture);
}

/** What everything comes to rest at: the frame in the middle and as large as it can be, full of the same picture. */
export function settle(scene: Scene, picture: Size, room: Size): Scene {
  'worklet';
  const frame = { width: scene.right - scene.left, height: scene.bottom - scene.top };
  const fitted = fitFrame(frame.width / frame.height, room);
  const grown = fitted.width / frame.width;
  const nearest = Math.round(scene.rotation / QUARTER) * QUARTER;
  const isStraight = Math.abs(scene.rotation - nearest) < STRAIGHT_WITHIN;
  const settled = {
    ...frameOf(fitted),
    scale: scene.scale * grown,
    rotation: isStraight ? nearest : scene.rotation,
    x: (scene.x - (scene.left + scene.right) / 2) * grown,
    y: (scene.y - (scene.top + scene.bottom) / 2) * grown,
  };
  return cover(settled, picture);
}

/** About the middle of the frame. */
export function turnBy(scene: Scene, angle: number): Scene {
  'worklet';
  const middle = { x: (scene.left + scene.right) / 2, y: (scene.top + scene.bottom) / 2 };
  const [dx, dy] = [scene.x - middle.x, scene.y - middle.y];
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
  return {
    ...scene,
    rotation: scene.rotation + angle,
    x: middle.x + dx * cos - dy * sin,
    y: middle.y + dx * sin + dy * cos,
  };
}

/** By a quarter, about the middle of the frame. A picture that just filled it does so again. */
export function turnScene(scene: Scene, picture: Size): Scene {
  'worklet';
  const frame = { width: scene.right - scene.left, height: scene.bottom - scene.top };
  const rotation = scene.rotation + QUARTER;
  const isSnug = scene.scale <= coverScale(picture, frame, scene.rotation) * 1.01;
  const scale = isSnug ? coverScale(picture, frame, rotation) : scene.scale;
  const { x, y } = turnPoint(scene, 1);
  const grown = scale / scene.scale;
  return cover({ ...scene, x: x * grown, y: y * grown, scale, rotation }, picture);
}

export function mixScenes(from: Scene, to: Scene, share: number): Scene {
  'worklet';
  if (share >= 1) return to;
  const between = (one: number, other: number) => one + (other - one) * share;
  return {
    x: between(from.x, to.x),
    y: between(from.y, to.y),
    scale: between(from.scale, to.scale),
    rotation: between(from.rotation, to.rotation),
    left: between(from.left, to.left),
    top: between(from.top, to.top),
    right: between(from.right, to.right),
    bottom: between(from.bottom, to.bottom),
  };
}
