import NfcManager, { NfcTech } from 'react-native-nfc-manager';
import type { Nfc, NfcRecord } from './types';

const toBytes = (value: number[] | string): number[] =>
  typeof value === 'string' ? Array.from(value, (character) => character.charCodeAt(0)) : value;

/** Reader mode for the four tag families; without it the system itself reacts to the tag. */
const READER = { isReaderModeEnabled: true, readerModeFlags: 15 };

export const nfc: Nfc = {
  isSupported: () => NfcManager.isSupported(),
  isEnabled: () => NfcManager.isEnabled(),
  readTag: async () => {
    await NfcManager.start();
    try {
      await NfcManager.requestTechnology(NfcTech.Ndef, READER);
      const tag = await NfcManager.getTag();
      if (!tag) throw new Error('The tag was gone too soon');
      const records = tag.ndefMessage.map(
        ({ tnf, type, payload }): NfcRecord => ({ tnf, type: toBytes(type), payload }),
      );
      return { id: tag.id ?? '', records };
    } finally {
      await NfcManager.cancelTechnologyRequest();
    }
  },
  cancelRead: () => NfcManager.cancelTechnologyRequest(),
};
