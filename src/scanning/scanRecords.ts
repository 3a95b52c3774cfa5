/** What every scan of the app comes to. */
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import type { OrvikCodePayload } from './ownCodes';

interface Size {
  readonly width: number;
  readonly height: number;
}

/** Where a code stands in the camera's picture, with the picture's own size. */
export interface CodeFrame extends Size {
  readonly x: number;
  readonly y: number;
  readonly cameraFrame: Size;
}

/** A code of ours that was read, and where what it stands for came from. Exactly one of the four flags is there. */
export interface DecodedOrvikCode {
  readonly id: string;
  readonly payload: OrvikCodePayload;
  readonly params: Readonly<Record<string, string>>;
  /** Sealed with the product's key, so the product wrote it. */
  readonly encrypted?: true;
  /** Anybody can have written it. */
  readonly encoded?: true;
  /** Kept on the phone from an earlier answer of the server. */
  readonly cached?: true;
  readonly remote?: true;
}

export interface DetectedBarcode {
  readonly type: BarcodeType;
  readonly value: string;
  /** As it was read. Codabar comes with its start and stop characters here. */
  readonly rawValue: string;
  /** The reader's own name for the type. */
  readonly format: string;
  /** A picture from the library has none. */
  readonly frame?: CodeFrame;
  readonly cornerPoints?: readonly { readonly x: number; readonly y: number }[];
  readonly decoded?: DecodedOrvikCode;
}

/** How a scan ended. */
export type ScanResult =
  | { readonly barcode: DetectedBarcode; readonly cancelled: false; readonly error?: undefined }
  | { readonly barcode: null; readonly cancelled: false; readonly error: unknown }
  | { readonly barcode: null; readonly cancelled: true; readonly error?: undefined };
