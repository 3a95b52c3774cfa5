/** Colours of pictures, on the screen or behind an address, and photos whose colours say what lies where. */
import type { Page } from 'playwright-core';

/** As shares of a picture's width and height. */
export type Place = readonly [across: number, down: number];
export type Colour = readonly number[];

/** Runs in the page, which knows no helpers of a compiler. */
export const coloursOf = (page: Page, address: string, places: readonly Place[]): Promise<Colour[]> =>
  page.evaluate(
    (wanted) =>
      fetch(wanted.address)
        .then((answer) => answer.blob())
        .then((file) => createImageBitmap(file))
        .then((picture) => {
          const { width, height } = picture;
          const canvas = new OffscreenCanvas(width, height).getContext('2d');
          canvas?.drawImage(picture, 0, 0);
          return wanted.places.map((place) => {
            const x = Math.floor(place[0] * width);
            const pixel = canvas?.getImageData(x, Math.floor(place[1] * height), 1, 1).data;
            return Array.from(pixel ?? []).slice(0, 3);
          });
        }),
    { address, places },
  );

export async function coloursOnScreen(page: Page, places: readonly Place[]): Promise<Colour[]> {
  const picture = (await page.screenshot()).toString('base64');
  return coloursOf(page, `data:image/png;base64,${picture}`, places);
}

/** Red grows to the right, and green to the bottom. */
export const colourAt = ([across, down]: Place): Colour => [255 * across, 255 * down, 40];

/** How a phone was held, as photos note it: upright, on its side, or before a mirror. */
export type Held = 'upright' | 'sideways' | 'mirrored';
const NOTES: Readonly<Record<Held, number>> = { upright: 1, sideways: 6, mirrored: 2 };

/** The note stands in a segment of its own behind the first two bytes. */
function withNote(jpeg: Buffer, note: number): Buffer {
  const tiff = Buffer.from('4d4d002a0000000800010112000300000001000000000000', 'hex');
  tiff.writeUInt16BE(note, 18);
  const content = Buffer.concat([Buffer.from('Exif\0\0', 'latin1'), tiff, Buffer.alloc(2)]);
  const head = Buffer.from([0xff, 0xe1, 0, 0]);
  head.writeUInt16BE(content.length + 2, 2);
  return Buffer.concat([jpeg.subarray(0, 2), head, content, jpeg.subarray(2)]);
}

/** The same scene each time, 4 : 3, however its pixels lie in the file. */
export async function takePhoto(page: Page, held: Held, size = { width: 1600, height: 1200 }): Promise<Buffer> {
  const jpeg = await page.evaluate(
    (wanted) => {
      const how = wanted.held;
      const width = wanted.size.width;
      const height = wanted.size.height;
      const canvas = how === 'sideways' ? new OffscreenCanvas(height, width) : new OffscreenCanvas(width, height);
      const paint = canvas.getContext('2d');
      if (how === 'sideways') paint?.setTransform(0, -1, 1, 0, 0, width);
      if (how === 'mirrored') paint?.setTransform(-1, 0, 0, 1, width, 0);
      for (let x = 0; x < width; x += 8) {
        for (let y = 0; y < height; y += 8) {
          if (paint) paint.fillStyle = `rgb(${(255 * x) / width}, ${(255 * y) / height}, 40)`;
          paint?.fillRect(x, y, 8, 8);
        }
      }
      return canvas
        .convertToBlob({ type: 'image/jpeg', quality: 0.95 })
        .then((file) => file.arrayBuffer())
        .then((bytes) => Array.from(new Uint8Array(bytes)));
    },
    { held, size },
  );
  return withNote(Buffer.from(jpeg), NOTES[held]);
}
