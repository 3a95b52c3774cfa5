/** The code of a shop or a venue: from its tag where the phone can read one, else with the camera. */
import { translate } from '@/core/i18n/translate';
import type { OrvikCodePayload } from '@/scanning/ownCodes';
import { showScanner } from '@/scanning/showScanner';

export interface ReadCode {
  readonly by: 'qr' | 'nfc';
  readonly text: string;
  /** What one of our own codes stands for. */
  readonly payload?: OrvikCodePayload;
  /** Only the product can have written it. */
  readonly isSealed: boolean;
}

/** Null when the person has changed their mind. Fails when there is no tag to be read. */
export async function readTag(_purpose: string): Promise<ReadCode | null> {
  throw new Error(translate('offer.error.nfcReadFailed'));
}

/** Null when the person has changed their mind. */
export async function scanCode(description: string, barcodeTypes: readonly string[]): Promise<ReadCode | null> {
  const { barcode, error } = await showScanner({ description, barcodeTypes });
  if (error) throw error;
  if (!barcode) return null;
  const { value, decoded } = barcode;
  return { by: 'qr', text: value, payload: decoded?.payload, isSealed: decoded?.encrypted === true };
}
