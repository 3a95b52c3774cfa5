/** The scanner as fields use it: they want a code, and leave the rest to it. */
import { errMessage } from '@/core/errors/userMessage';
import type { setCodeScanner } from '@/forms/codeScanner';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import { readPicture } from './scanner/pictureCodes';
import { scannerBeforeNavigate } from './scanner/scannerGate';
import { showScanner } from './showScanner';

export const formScanner: Parameters<typeof setCodeScanner>[0] = {
  mayOpen: scannerBeforeNavigate,
  scan: async (wishes) => {
    const { barcode, error } = await showScanner(wishes);
    if (error) await showErrorToast(errMessage(error));
    return barcode;
  },
  readPicture,
};
