import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { files } from '../files';
import { placeCrop } from './placeCrop';
import type { Drawing, PictureSize, Pictures } from './types';

const FORMATS = { jpeg: SaveFormat.JPEG, webp: SaveFormat.WEBP } as const;

async function readSize(source: string): Promise<PictureSize> {
  const context = ImageManipulator.manipulate(source);
  try {
    const picture = await context.renderAsync();
    const { width, height } = picture;
    picture.release();
    return { width, height };
  } finally {
    context.release();
  }
}

/** The library cuts only within a picture, so what lies outside the source is missing and not white. */
async function draw(drawing: Drawing): Promise<void> {
  const { source, path, rotate = 0, scale = 1, format } = drawing;
  const size = await readSize(source);
  const context = ImageManipulator.manipulate(source);
  try {
    if (scale !== 1) context.resize({ width: Math.round(size.width * scale) });
    if (rotate !== 0) context.rotate((rotate * 180) / Math.PI);
    const picture = await context.crop(placeCrop(size, drawing)).renderAsync();
    const { uri } = await picture.saveAsync({ format: FORMATS[format], compress: 1 });
    picture.release();
    await files.move(uri, path);
  } finally {
    context.release();
  }
}

export const pictures: Pictures = { readSize, draw };
