import { onReset } from '../standIns/resets';
import { PlayedTag } from './playedTag';
import { linkRecord, textRecord } from './records';
import { type Nfc, NfcCancelled, type NfcTag } from './types';

interface Wait {
  found(tag: PlayedTag): void;
  cancelled(reason: Error): void;
}

const AS_FOUND = { isSupported: true, isEnabled: true };
let wait: Wait | undefined;
let state = AS_FOUND;

async function cancel(): Promise<void> {
  wait?.cancelled(new NfcCancelled());
  wait = undefined;
}

function nextTag(): Promise<PlayedTag> {
  void cancel();
  return new Promise((found, cancelled) => {
    wait = { found, cancelled };
  });
}

export const nfc: Nfc = {
  isSupported: async () => state.isSupported,
  isEnabled: async () => state.isEnabled,
  withTag: async (work) => work(await nextTag()),
  withRawTag: async (work) => work(await nextTag()),
  cancel,
  systemSheet: null,
};

export const nfcControls = {
  /** Holds a tag to the phone: one with a link or a text, or one of the test's own. Does nothing while nobody waits. */
  presentTag(tag: string | Pick<NfcTag, 'records'>): boolean {
    const isWanted = wait !== undefined;
    const records = typeof tag !== 'string' ? tag.records : [/^\w+:/.test(tag) ? linkRecord(tag) : textRecord(tag)];
    wait?.found(tag instanceof PlayedTag ? tag.present() : new PlayedTag({ records }));
    wait = undefined;
    return isWanted;
  },
  setNfc(changes: Partial<typeof state>): void {
    state = { ...state, ...changes };
  },
};

onReset(() => {
  void cancel();
  state = AS_FOUND;
});
