/** Between the editor's points and the pixels of a picture: what is cut out, and where it lay when it is edited again. */
import { getField } from '@/core/util/objects';
import type { Drawing } from '@/platform/pictures/types';
import { IMAGE_EDITOR_ERRORS, type ImageEditorErrorCode } from '../editor/editorError';
import { cover, coverScale, fitFrame, frameOf, type Scene, type Size } from './scene';

/** Where the cut out part lies in the full picture, in its pixels. The server knows that it leaves out the turn. */
export type CropData = {
  readonly offset: { readonly x: number; readonly y: number };
  readonly size: Size;
  readonly image: Size;
  /** In radians, clockwise. */
  readonly rotate: number;
};

export interface PictureFile extends Size {
  readonly uri: string;
}

/** Two lengths, as in "16:10". */
export function isValidAspectRatio(text: unknown): text is string {
  const parts = typeof text === 'string' ? text.split(':').map(Number.parseFloat) : [];
  return parts.length === 2 && parts.every((part) => part > 0 && Number.isFinite(part));
}

/** A shape like "16:10" as a number; a square for what is none. */
export function readRatio(text: string | undefined): number {
  if (!isValidAspectRatio(text)) return 1;
  const [width = 1, height = 1] = text.split(':').map(Number.parseFloat);
  return width / height;
}

/** Of each side. Phones run out of memory over larger ones. */
export const MAX_IMAGE_DIMENSION = 8192;

type Fitness =
  { readonly isValid: true } | { readonly isValid: false; readonly error: string; readonly code: ImageEditorErrorCode };

export function validateImageDimensions(width: number, height: number): Fitness {
  const sides = [width, height];
  if (!sides.every((side) => Number.isFinite(side) && side > 0)) {
    return { isValid: false, error: 'Invalid image file', code: IMAGE_EDITOR_ERRORS.INVALID_IMAGE_FILE };
  }
  if (Math.max(...sides) <= MAX_IMAGE_DIMENSION) return { isValid: true };
  const error = `Image dimensions too large (${width}×${height}). Maximum: ${MAX_IMAGE_DIMENSION}px`;
  return { isValid: false, error, code: IMAGE_EDITOR_ERRORS.IMAGE_TOO_LARGE };
}

/** The middle of the picture, as much of it as fits. */
export function newScene(picture: Size, ratio: number, room: Size): Scene {
  const frame = fitFrame(ratio, room);
  return { ...frameOf(frame), x: 0, y: 0, rotation: 0, scale: coverScale(picture, frame, 0) };
}

export function sceneOfCrop({ offset, size, image, rotate }: CropData, picture: Size, room: Size): Scene {
  const frame = fitFrame(size.width / size.height, room);
  const scale = frame.width / size.width;
  const scene = {
    ...frameOf(frame),
    x: -(offset.x + size.width / 2 - image.width / 2) * scale,
    y: -(offset.y + size.height / 2 - image.height / 2) * scale,
    scale: (scale * image.width) / picture.width,
    rotation: rotate,
  };
  return cover(scene, picture);
}

/** Crop data as records keep it, if it says where something was cut out. */
export function readCrop(data: unknown): CropData | undefined {
  const number = (path: string) => getField(data, path, 'number');
  const sizeIn = (path: string) => ({ width: number(`${path}.width`) ?? 0, height: number(`${path}.height`) ?? 0 });
  const [size, image] = [sizeIn('size'), sizeIn('image')];
  if (Math.min(size.width, size.height, image.width, image.height) <= 0) return undefined;
  return {
    offset: { x: number('offset.x') ?? 0, y: number('offset.y') ?? 0 },
    size,
    image,
    rotate: number('rotate') ?? 0,
  };
}

const frameIn = ({ left, top, right, bottom }: Scene): Size => ({ width: right - left, height: bottom - top });

/** `full`: the size in which the whole picture is kept. */
export function cropOfScene(scene: Scene, picture: Size, full: Size): CropData {
  const pixels = full.width / picture.width / scene.scale;
  const frame = frameIn(scene);
  const width = frame.width * pixels;
  const height = frame.height * pixels;
  return {
    offset: {
      x: Math.round(full.width / 2 - scene.x * pixels - width / 2),
      y: Math.round(full.height / 2 - scene.y * pixels - height / 2),
    },
    size: { width: Math.round(width), height: Math.round(height) },
    image: full,
    rotate: Math.atan2(Math.sin(scene.rotation), Math.cos(scene.rotation)),
  };
}

type Placed = Pick<Drawing, 'source' | 'size' | 'centre' | 'rotate' | 'scale'>;

/** `density`: pixels of the new picture for each point of the frame. */
export function drawScene(scene: Scene, picture: PictureFile, density: number): Placed {
  const frame = frameIn(scene);
  const width = Math.round(frame.width * density);
  const size = { width, height: Math.round((width * frame.height) / frame.width) };
  const sin = Math.sin(scene.rotation);
  const cos = Math.cos(scene.rotation);
  const x = (-scene.x * cos - scene.y * sin) / scene.scale;
  const y = (scene.x * sin - scene.y * cos) / scene.scale;
  return {
    source: picture.uri,
    size,
    centre: { x: picture.width / 2 + x, y: picture.height / 2 + y },
    rotate: scene.rotation,
    scale: (width / frame.width) * scene.scale,
  };
}

/** All of it, with its longer side no longer than given. */
export function drawWhole(picture: PictureFile, longest: number): Placed {
  const scale = Math.min(1, longest / Math.max(picture.width, picture.height));
  return {
    source: picture.uri,
    size: { width: Math.round(picture.width * scale), height: Math.round(picture.height * scale) },
    centre: { x: picture.width / 2, y: picture.height / 2 },
    rotate: 0,
    scale,
  };
}

/** No more pixels than the picture has to give, the screen can show or the server wants. */
export function densityOf(scene: Scene, pixelRatio: number, longest: number): number {
  const frame = frameIn(scene);
  const screen = Math.min(4, Math.max(2, Math.ceil(pixelRatio) + 1));
  const density = Math.min(screen, Math.max(1.5, 1 / scene.scale));
  return Math.min(density, longest / Math.max(frame.width, frame.height));
}
