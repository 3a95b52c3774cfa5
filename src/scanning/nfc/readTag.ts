/** Reads a tag under its sheet, and what a code of our own on it stands for. */
import { AppError } from '@/core/errors/appError';
import { NFC } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { isObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { nfc } from '@/platform/nfc';
import { readRecord } from '@/platform/nfc/records';
import type { OrvikCodeService } from '../ownCodeService';
import { isOrvikCode } from '../ownCodes';
import type { DecodedOrvikCode } from '../scanRecords';
import { type NfcTexts, withNfcSheet } from './nfcSheet';

const MOST_LOGGED = 80;
/** The person sees the tick before the next screen comes. */
const TICK_SEEN_MS = 800;
const log = logger('nfc');

export interface ReadTag {
  readonly id: string;
  readonly records: ReadonlyArray<{ readonly tnf: number; readonly type: string; readonly payload: string }>;
}

export type Decoder = Pick<OrvikCodeService, 'decode'> | undefined;

export interface DecodeWishes {
  readonly decode: boolean;
  /** Fails for what is no code of ours, or carries no data. */
  readonly isContentRequired?: boolean;
}

/** What a code of our own says; undefined for any other text, and for one that can't be read. */
export async function decodeText(
  text: string,
  { decode, isContentRequired = false }: DecodeWishes,
  codes: Decoder,
): Promise<DecodedOrvikCode | undefined> {
  if (!decode) return undefined;
  let decoded: DecodedOrvikCode | undefined;
  try {
    decoded = codes && isOrvikCode(text) ? await codes.decode(text) : undefined;
    if (!decoded) log.warn('Nothing to decode', { text: text.slice(0, MOST_LOGGED) });
  } catch (cause) {
    log.warn('A code could not be decoded', { text: text.slice(0, MOST_LOGGED) }, cause);
  }
  if (isContentRequired && !isObject(decoded?.payload.data)) {
    throw new AppError({ code: NFC.NFC_READ_FAILED, details: { reason: 'decoded_content_required' } });
  }
  return decoded;
}

export interface Reading {
  readonly tag: ReadTag;
  /** The first record's. */
  readonly text: string;
  readonly decoded?: DecodedOrvikCode;
}

export async function readTag(texts: NfcTexts, wishes: DecodeWishes, codes: Decoder): Promise<Reading> {
  const reading = await withNfcSheet(texts, NFC.NFC_READ_FAILED, async (onFound) => {
    const tag = await nfc.withTag(async ({ id, records }): Promise<ReadTag> => {
      onFound();
      const read = records.map((record) => ({
        tnf: record.tnf,
        type: String.fromCharCode(...record.type),
        payload: readRecord(record),
      }));
      return { id, records: read };
    });
    const text = tag.records[0]?.payload ?? '';
    return { tag, text, decoded: await decodeText(text, wishes, codes) };
  });
  await delay(TICK_SEEN_MS);
  return reading;
}
