/** What the app tells itself about a scan. One scan can be told up to three times, from where it passes. */
import type { PlainObject } from '@/core/util/objects';
import type { DecodedOrvikCode, DetectedBarcode } from '../scanRecords';

interface Origin {
  readonly scanSource: string;
  readonly scanBoundary: string;
  readonly extras?: PlainObject;
}

export const createScanScannedPayloadFromBarcode = (
  { value, type, decoded, format, rawValue }: DetectedBarcode,
  { scanSource, scanBoundary, extras }: Origin,
): PlainObject => ({
  code: value,
  qrcode: value,
  type,
  payload: decoded?.payload,
  format,
  dataRaw: rawValue,
  scanSource,
  scanBoundary,
  ...extras,
});

export const createScanScannedPayloadFromOrvikCode = (
  text: string,
  decoded: DecodedOrvikCode,
  extras?: PlainObject,
): PlainObject => ({
  code: text,
  qrcode: text,
  type: 'QRCODE',
  payload: decoded.payload,
  scanSource: 'orvik-handle',
  scanBoundary: 'orvik-service',
  decoded,
  timestamp: new Date().toISOString(),
  ...extras,
});
