/** Whether tags can be read here and now. */
import { nfc } from '@/platform/nfc';

/** "disabled": the person can switch it on. */
export type NfcStatus = 'ready' | 'disabled' | 'unsupported';

let status: NfcStatus = 'unsupported';

/** The last answer, at once. */
export const getNfcStatus = (): NfcStatus => status;

export function resetNfcStatus(): void {
  status = 'unsupported';
}

/** A phone that doesn't say whether it is switched on gets the benefit of the doubt. */
export async function refreshNfcStatus(): Promise<NfcStatus> {
  try {
    const isSupported = await nfc.isSupported();
    const isEnabled = isSupported && (await nfc.isEnabled().catch(() => true));
    status = isEnabled ? 'ready' : isSupported ? 'disabled' : 'unsupported';
  } catch {
    // The last answer stands.
  }
  return status;
}
