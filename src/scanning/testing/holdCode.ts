import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { standIns } from '@/platform/standIns';
import { drawBarcode } from '../drawing/drawBarcode';
import { photograph, toPixels } from './photograph';

/** Holds a code in front of the camera, where it stays. */
export async function holdCode(type: BarcodeType, value: string): Promise<void> {
  standIns.pointCameraAt(toPixels(photograph(await drawBarcode({ type, value }), type)));
}
