import { Platform } from 'react-native';
import NfcManager, { Ndef, NfcError, NfcTech, type TNF } from 'react-native-nfc-manager';
import { type Nfc, NfcCancelled, type NfcRecord, type RawTag, type WritableTag } from './types';

const toBytes = (value: number[] | string): number[] =>
  typeof value === 'string' ? Array.from(value, (character) => character.charCodeAt(0)) : value;

/** Reader mode for the four tag families; without it the system itself reacts to the tag. */
const READER = { isReaderModeEnabled: true, readerModeFlags: 15 };

const RAW_TECH = Platform.OS === 'ios' ? NfcTech.MifareIOS : NfcTech.NfcA;

/** Settles when the last reader is closed: a second after the tag, or the system would react to it, too. */
let closed: Promise<unknown> = Promise.resolve();
let close = async (): Promise<void> => undefined;
/** Counts the requests: only the latest may wait. */
let latest = 0;

/** Each reader is closed once: the library's second try would hit the next one. */
function prepareClose(): void {
  let closing: Promise<void> | undefined;
  close = () => {
    closing ??= NfcManager.cancelTechnologyRequest().catch(() => undefined);
    return closing;
  };
}

async function waitFor(tech: NfcTech, turn: number): Promise<void> {
  if (turn !== latest) throw new NfcCancelled();
  prepareClose();
  try {
    await NfcManager.start();
    await NfcManager.requestTechnology(tech, READER);
  } catch (cause) {
    // Android tells a cancelled wait by a failure without words.
    const isCancelled = turn !== latest || cause instanceof NfcError.UserCancel || !(cause as Error)?.message;
    throw isCancelled ? new NfcCancelled() : cause;
  }
}

async function cancel(): Promise<void> {
  latest += 1;
  await close();
}

function request<Answer>(tech: NfcTech, work: () => Promise<Answer>): Promise<Answer> {
  void cancel();
  const turn = latest;
  const run = closed.then(() => waitFor(tech, turn)).then(work);
  const end = () => close();
  closed = run.then(end, end);
  return run;
}

async function write(records: readonly NfcRecord[]): Promise<void> {
  const message = records.map(({ tnf, type, payload }) =>
    Ndef.record(tnf as TNF, String.fromCharCode(...type), '', [...payload]),
  );
  await NfcManager.ndefHandler.writeNdefMessage(Ndef.encodeMessage(message));
}

async function readTag(): Promise<WritableTag> {
  const tag = await NfcManager.getTag();
  if (!tag) throw new Error('The tag was gone too soon');
  // An empty tag has no message at all, whatever the library's types say.
  const message: typeof tag.ndefMessage | undefined = tag.ndefMessage;
  const records = message?.map(({ tnf, type, payload }): NfcRecord => ({ tnf, type: toBytes(type), payload }));
  return { id: tag.id ?? '', records: records ?? [], write };
}

const rawTag: RawTag = {
  exchange: (frame) =>
    Platform.OS === 'ios' ? NfcManager.sendMifareCommandIOS([...frame]) : NfcManager.nfcAHandler.transceive([...frame]),
};

export const nfc: Nfc = {
  isSupported: () => NfcManager.isSupported(),
  isEnabled: () => NfcManager.isEnabled(),
  withTag: (work) => request(NfcTech.Ndef, async () => work(await readTag())),
  withRawTag: (work) => request(RAW_TECH, () => work(rawTag)),
  cancel,
};
