import NfcManager, { NfcTech } from 'react-native-nfc-manager';
import type { Nfc, NfcRecord, NfcTag } from './types';

const toBytes = (value: number[] | string): number[] =>
  typeof value === 'string' ? Array.from(value, (character) => character.charCodeAt(0)) : value;

/** Reader mode for the four tag families; without it the system itself reacts to the tag. */
const READER = { isReaderModeEnabled: true, readerModeFlags: 15 };

/** Settles when the last read's reader is closed: a second after the tag, or the system would react to it, too. */
let closed: Promise<unknown> = Promise.resolve();
let isCancelled = false;

async function read(): Promise<NfcTag> {
  if (isCancelled) throw new Error('Cancelled');
  await NfcManager.start();
  await NfcManager.requestTechnology(NfcTech.Ndef, READER);
  const tag = await NfcManager.getTag();
  if (!tag) throw new Error('The tag was gone too soon');
  // An empty tag has no message at all, whatever the library's types say.
  const message: typeof tag.ndefMessage | undefined = tag.ndefMessage;
  const records = message?.map(({ tnf, type, payload }): NfcRecord => ({ tnf, type: toBytes(type), payload }));
  return { id: tag.id ?? '', records: records ?? [] };
}

export const nfc: Nfc = {
  isSupported: () => NfcManager.isSupported(),
  isEnabled: () => NfcManager.isEnabled(),
  readTag: () => {
    isCancelled = false;
    const reading = closed.then(read);
    const close = () => NfcManager.cancelTechnologyRequest();
    closed = reading.then(close, close);
    return reading;
  },
  cancelRead: () => {
    isCancelled = true;
    return NfcManager.cancelTechnologyRequest();
  },
};
