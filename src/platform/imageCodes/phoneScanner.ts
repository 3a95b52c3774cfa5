/** The phone's scanner in our terms: it names one format otherwise, and may find codes that it can't name or read. */
import type { Barcode, TargetBarcodeFormat } from 'react-native-vision-camera-barcode-scanner';
import type { CodeFormat, FoundCode } from './types';

export const toScannerFormat = (format: CodeFormat): TargetBarcodeFormat => (format === 'qr' ? 'qr-code' : format);

export function toFoundCode({ format, rawValue, boundingBox, cornerPoints }: Barcode): FoundCode | null {
  if (format === 'unknown' || !rawValue) return null;
  const { left, top, right, bottom } = boundingBox;
  return {
    format: format === 'qr-code' ? 'qr' : format,
    text: rawValue,
    box: { x: left, y: top, width: right - left, height: bottom - top },
    corners: cornerPoints.map(({ x, y }) => ({ x, y })),
  };
}
