/** Codes in still pictures: photos of cards, pictures that people were sent. */
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { readImageCodes } from '@/platform/imageCodes';
import { formatsOf, prepareDetectedBarcodes, readBarcodeTypes, selectBestBarcode, toDetectedBarcode } from '../codes';
import type { DetectedBarcode } from '../scanRecords';

/** Null for a picture without a code that counts. Fails for what is no picture. */
export async function scanPicture(
  uri: string,
  {
    barcodeTypes = [],
    preferredTypes = [],
  }: { barcodeTypes?: readonly BarcodeType[]; preferredTypes?: readonly BarcodeType[] },
): Promise<DetectedBarcode | null> {
  if (!uri) throw new Error('Image path is required');
  const codes = (await readImageCodes(uri, formatsOf(barcodeTypes))).map(toDetectedBarcode);
  return selectBestBarcode(prepareDetectedBarcodes(codes, { barcodeTypes, preferredTypes }), preferredTypes);
}

/** For who has names of types only. */
export const readPicture = (uri: string, preferredTypes: readonly string[]): Promise<DetectedBarcode | null> =>
  scanPicture(uri, { preferredTypes: readBarcodeTypes(preferredTypes) });
