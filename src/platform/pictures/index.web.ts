import { readAddress, writeContent } from '../files/index.web';
import type { Drawing, Pictures } from './types';

const read = async (source: string): Promise<ImageBitmap> => createImageBitmap(await readAddress(source));

function paint(picture: ImageBitmap, { size, centre, rotate = 0, scale = 1, background }: Drawing): OffscreenCanvas {
  const canvas = new OffscreenCanvas(size.width, size.height);
  const surface = canvas.getContext('2d');
  if (!surface) throw new Error('Nothing to draw on');
  if (background !== 'clear') {
    surface.fillStyle = 'white';
    surface.fillRect(0, 0, size.width, size.height);
  }
  surface.imageSmoothingQuality = 'high';
  surface.translate(size.width / 2, size.height / 2);
  surface.rotate(rotate);
  surface.scale(scale, scale);
  surface.drawImage(picture, -centre.x, -centre.y);
  return canvas;
}

export const pictures: Pictures = {
  async readSize(source) {
    const { width, height } = await read(source);
    return { width, height };
  },
  async draw(drawing) {
    const picture = await read(drawing.source);
    try {
      const drawn = await paint(picture, drawing).convertToBlob({
        type: `image/${drawing.format}`,
        quality: drawing.quality ?? 1,
      });
      await writeContent(drawing.path, drawn);
    } finally {
      picture.close();
    }
  },
};
