/** Reads the code that a person holds out to a till, from the pixels on the screen. */
import type { Locator, Page } from 'playwright-core';
import type { CodeFormat } from '@/platform/imageCodes/types';
import { findCodes } from '@/platform/imageCodes/zxing';

interface Picture {
  width: number;
  height: number;
  /** A letter for each pixel, whose code is the red in it: scanners light a code in red, and see nothing else. */
  reds: string;
}

async function photograph(code: Locator): Promise<Picture> {
  const file = (await code.screenshot()).toString('base64');
  // Runs in the page, which knows no helpers of a compiler.
  return code.evaluate((_element, png) => {
    const bytes = Uint8Array.from(atob(png), (letter) => letter.charCodeAt(0));
    return createImageBitmap(new Blob([bytes])).then((image) => {
      const { width, height } = image;
      const canvas = new OffscreenCanvas(width, height).getContext('2d');
      canvas?.drawImage(image, 0, 0);
      const pixels = canvas?.getImageData(0, 0, width, height).data;
      const reds = Array.from({ length: width * height }, (_, at) => String.fromCharCode(pixels?.[at * 4] ?? 0));
      return { width, height, reds: reds.join('') };
    });
  }, file);
}

/** Nothing where a till would find nothing. */
async function readCode(code: Locator, format: CodeFormat): Promise<string | undefined> {
  const { width, height, reds } = await photograph(code);
  const data = Uint8ClampedArray.from({ length: 4 * reds.length }, (_, at) => reds.charCodeAt(at >> 2));
  const [found] = await findCodes({ data, width, height }, [format]);
  return found?.text;
}

/** A card that is still turning can't be read yet. */
const LOOKS = 10;

/** The card on screen has its code turned up, and a till reads this number off it. */
export async function showsCode(page: Page, format: CodeFormat, number: string): Promise<void> {
  const code = page.getByRole('img', { name: 'Card code' });
  await code.waitFor();
  let seen: string | undefined;
  for (let look = 0; look < LOOKS && seen !== number; look += 1) {
    seen = await readCode(code, format);
  }
  expect(seen).toBe(number);
}
