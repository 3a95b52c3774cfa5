import NfcManager, { Ndef, NfcError, type TNF } from 'react-native-nfc-manager';
import { closeReader, openReader, sendFrame, systemSheet } from './reader';
import { type Nfc, NfcCancelled, type NfcRecord, type WritableTag } from './types';

const toBytes = (value: number[] | string): number[] =>
  typeof value === 'string' ? Array.from(value, (character) => character.charCodeAt(0)) : value;

/** Settles when the last reader is closed. */
let closed: Promise<unknown> = Promise.resolve();
let close = async (): Promise<void> => undefined;
/** Counts the requests: only the latest may wait. */
let latest = 0;

/** Each reader is closed once: the library's second try would hit the next one. */
function prepareClose(): void {
  let closing: Promise<void> | undefined;
  close = () => {
    closing ??= closeReader().catch(() => undefined);
    return closing;
  };
}

async function waitFor(isRaw: boolean, turn: number): Promise<void> {
  if (turn !== latest) throw new NfcCancelled();
  prepareClose();
  try {
    await NfcManager.start();
    await openReader(isRaw);
  } catch (cause) {
    // Android tells a cancelled wait by a failure without words, and an iPhone that its patience has ended.
    const isCancelled = turn !== latest || cause instanceof NfcError.UserCancel || !(cause as Error)?.message;
    throw isCancelled ? new NfcCancelled() : cause;
  }
}

async function cancel(): Promise<void> {
  latest += 1;
  await close();
}

function request<Answer>(isRaw: boolean, work: () => Promise<Answer>): Promise<Answer> {
  void cancel();
  const turn = latest;
  const run = closed.then(() => waitFor(isRaw, turn)).then(work);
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

export const nfc: Nfc = {
  isSupported: () => NfcManager.isSupported(),
  isEnabled: () => NfcManager.isEnabled(),
  withTag: (work) => request(false, async () => work(await readTag())),
  withRawTag: (work) => request(true, () => work({ exchange: sendFrame })),
  cancel,
  systemSheet,
};
