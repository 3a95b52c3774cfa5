import { onReset } from '../standIns/resets';
import type { Nfc, NfcTag } from './types';

interface Wait {
  found(tag: NfcTag): void;
  cancelled(reason: Error): void;
}

let wait: Wait | undefined;
let state = { isSupported: true, isEnabled: true };

export const nfc: Nfc = {
  isSupported: async () => state.isSupported,
  isEnabled: async () => state.isEnabled,
  readTag: () =>
    new Promise((found, cancelled) => {
      wait?.cancelled(new Error('Another read began'));
      wait = { found, cancelled };
    }),
  cancelRead: async () => {
    wait?.cancelled(new Error('Cancelled'));
    wait = undefined;
  },
};

export const nfcControls = {
  /** Holds a tag to the phone; without a read under way nothing happens. */
  presentTag(tag: NfcTag): void {
    wait?.found(tag);
    wait = undefined;
  },
  setNfc(changes: Partial<typeof state>): void {
    state = { ...state, ...changes };
  },
};

onReset(() => {
  wait = undefined;
  state = { isSupported: true, isEnabled: true };
});
