import NfcManager, { NfcError, NfcEvents, NfcTech } from 'react-native-nfc-manager';
import type { Nfc, RawTag } from './types';

const wait = (milliseconds: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** The system's sheet stays for a moment after its reader was closed, and no other can open meanwhile. */
const BUSY_MS = 500;
const TRIES = 10;
/** Should nobody tell that a reader is closed. */
const CLOSED_MS = 3000;

let alertMessage = '';
let closed: Promise<void> = Promise.resolve();
let tellClosed = (): void => undefined;

/** Settles when a tag is there. */
export async function openReader(isRaw: boolean, tries = TRIES): Promise<void> {
  closed = new Promise((resolve) => {
    tellClosed = resolve;
  });
  NfcManager.setEventListener(NfcEvents.SessionClosed, () => tellClosed());
  try {
    await NfcManager.requestTechnology(isRaw ? NfcTech.MifareIOS : NfcTech.Ndef, { alertMessage });
  } catch (cause) {
    if (!(cause instanceof NfcError.SystemBusy) || tries === 1) throw cause;
    await wait(BUSY_MS);
    await openReader(isRaw, tries - 1);
  }
}

/** The library hands the end of an earlier reader to whoever waits for the next one: that one must come later. */
export async function closeReader(): Promise<void> {
  await NfcManager.cancelTechnologyRequest();
  await Promise.race([closed, wait(CLOSED_MS)]);
}

export const sendFrame: RawTag['exchange'] = (frame) => NfcManager.sendMifareCommandIOS([...frame]);

export const systemSheet: Nfc['systemSheet'] = (text) => {
  alertMessage = text;
  // Fails while there is no sheet: then the next one begins with the text.
  void NfcManager.setAlertMessageIOS(text).catch(() => undefined);
};
