import NfcManager, { NfcTech } from 'react-native-nfc-manager';
import type { Nfc, RawTag } from './types';

/** Reader mode for the four tag families; without it the system itself reacts to the tag. */
const READER = { isReaderModeEnabled: true, readerModeFlags: 15 };

/** Settles when a tag is there. */
export const openReader = async (isRaw: boolean): Promise<void> =>
  void (await NfcManager.requestTechnology(isRaw ? NfcTech.NfcA : NfcTech.Ndef, READER));

/** Settles a second after the tag, or the system would react to it, too. */
export const closeReader = (): Promise<void> => NfcManager.cancelTechnologyRequest();

export const sendFrame: RawTag['exchange'] = (frame) => NfcManager.nfcAHandler.transceive([...frame]);

export const systemSheet: Nfc['systemSheet'] = null;
