import { loadImage } from 'react-native-nitro-image';
import { createBarcodeScanner } from 'react-native-vision-camera-barcode-scanner';
import { toFoundCode, toScannerFormat } from './phoneScanner';
import type { ReadImageCodes } from './types';

export const readImageCodes: ReadImageCodes = async (uri, formats) => {
  if (formats.length === 0) return [];
  const picture = await loadImage({ filePath: uri });
  const scanner = createBarcodeScanner({ barcodeFormats: formats.map(toScannerFormat) });
  try {
    return (await scanner.scanCodesInImageAsync(picture)).flatMap((code) => toFoundCode(code) ?? []);
  } finally {
    scanner.dispose();
    picture.dispose();
  }
};
