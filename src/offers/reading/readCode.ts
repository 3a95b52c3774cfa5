/** The code of a shop or a venue: from its tag where the phone can read one, else with the camera. */
import { translate } from '@/core/i18n/translate';
import type { OrvikCodePayload } from '@/scanning/ownCodes';
import { readNfcTag } from '@/scanning/readNfcTag';
import { showScanner } from '@/scanning/showScanner';

export interface ReadCode {
  readonly by: 'qr' | 'nfc';
  readonly text: string;
  /** What one of our own codes stands for. */
  readonly payload?: OrvikCodePayload;
  /** Only the product can have written it. */
  readonly isSealed: boolean;
}

/** Null when the person has changed their mind. Fails when no tag can be read, in words for people. */
export async function readTag(purpose: string, description?: string): Promise<ReadCode | null> {
  const reading = await readNfcTag(purpose, { description });
  if (reading.cancelled) return null;
  const { payload, isSealed, rawTag } = reading;
  const text = rawTag.records[0]?.payload;
  if (!text) throw new Error(translate('offer.error.nfcReadFailed'));
  return { by: 'nfc', text, payload, isSealed };
}

/** Null when the person has changed their mind. */
export async function scanCode(description: string, barcodeTypes: readonly string[]): Promise<ReadCode | null> {
  const { barcode, error } = await showScanner({ description, barcodeTypes });
  if (error) throw error;
  if (!barcode) return null;
  const { value, decoded } = barcode;
  return { by: 'qr', text: value, payload: decoded?.payload, isSealed: decoded?.encrypted === true };
}
