/** Codes that a person holds their phone's camera to. */
import type { Barcode } from '@/scanning/drawing/drawBarcode';
import { printCode } from '@/scanning/testing/paper';
import type { Journey } from './journey';
import { button } from './taps';

/** Holds a code, or the picture of one, before the phone's camera; null for the dark. */
export async function hold({ page }: Journey, code: Barcode | string | null): Promise<void> {
  const picture = code && typeof code === 'object' ? await printCode(code) : code;
  await page.evaluate((scene) => {
    orvikDevice?.setPermission('camera', 'granted');
    orvikDevice?.pointCameraAt(scene);
  }, picture);
}

export async function scan(here: Journey, code: Barcode): Promise<void> {
  await hold(here, null);
  await button(here.page, 'Scan code').click();
  await here.page.getByText('Point the camera at a code').waitFor();
  await hold(here, code);
}
