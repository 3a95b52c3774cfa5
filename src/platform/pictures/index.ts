import { ImageManipulator, type ImageRef, SaveFormat } from 'expo-image-manipulator';
import { files } from '../files';
import { placeCrop, placeCut } from './placeCrop';
import type { Drawing, PictureSize, Pictures } from './types';

const FORMATS = { jpeg: SaveFormat.JPEG, webp: SaveFormat.WEBP } as const;
type Steps = ReturnType<typeof ImageManipulator.manipulate>;

/** Pictures and their steps hold much memory until they are let go. */
async function render(source: string | ImageRef, steps: (context: Steps) => unknown = () => undefined) {
  const context = ImageManipulator.manipulate(source);
  try {
    steps(context);
    return await context.renderAsync();
  } finally {
    context.release();
  }
}

async function withPicture<T>(picture: ImageRef, work: (picture: ImageRef) => Promise<T>): Promise<T> {
  try {
    return await work(picture);
  } finally {
    picture.release();
  }
}

const readSize = async (source: string): Promise<PictureSize> =>
  withPicture(await render(source), async ({ width, height }) => ({ width, height }));

/** The library cuts only within a picture, so what lies outside the source is missing and not white. */
async function draw(drawing: Drawing): Promise<void> {
  const { source, path, rotate = 0, scale = 1, format, quality = 1 } = drawing;
  const { part, turned } = await withPicture(await render(source), async (whole) => {
    const cut = placeCut(whole, drawing);
    const turn = (steps: Steps) => {
      steps.crop(cut);
      if (scale !== 1) steps.resize({ width: Math.max(1, Math.round(cut.width * scale)) });
      if (rotate !== 0) steps.rotate((rotate * 180) / Math.PI);
    };
    return { part: cut, turned: await render(whole, turn) };
  });
  const drawn = await withPicture(turned, () =>
    render(turned, (steps) => steps.crop(placeCrop(part, turned, drawing))),
  );
  const { uri } = await withPicture(drawn, () => drawn.saveAsync({ format: FORMATS[format], compress: quality }));
  await files.move(uri, path);
}

export const pictures: Pictures = { readSize, draw };
