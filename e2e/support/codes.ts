/** Reads the code that a person holds out to a till, from the pixels on the screen. */
import {
  type BarcodeFormat,
  BinaryBitmap,
  DecodeHintType,
  HybridBinarizer,
  MultiFormatReader,
  RGBLuminanceSource,
} from '@zxing/library';
import type { Locator, Page } from 'playwright-core';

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

/** Fails where a till would. */
async function readCode(code: Locator, format: BarcodeFormat): Promise<string> {
  const { width, height, reds } = await photograph(code);
  const light = Uint8ClampedArray.from(reds, (letter) => letter.charCodeAt(0));
  const hints = new Map<DecodeHintType, unknown>([
    [DecodeHintType.POSSIBLE_FORMATS, [format]],
    [DecodeHintType.TRY_HARDER, true],
  ]);
  const picture = new BinaryBitmap(new HybridBinarizer(new RGBLuminanceSource(light, width, height)));
  return new MultiFormatReader().decode(picture, hints).getText();
}

/** A card that is still turning can't be read yet. */
const LOOKS = 10;

/** The card on screen has its code turned up, and a till reads this number off it. */
export async function showsCode(page: Page, format: BarcodeFormat, number: string): Promise<void> {
  const code = page.getByRole('img', { name: 'Card code' });
  await code.waitFor();
  let seen: unknown;
  for (let look = 0; look < LOOKS && seen !== number; look += 1) {
    seen = await readCode(code, format).catch((cause: unknown) => cause);
  }
  expect(seen).toBe(number);
}
