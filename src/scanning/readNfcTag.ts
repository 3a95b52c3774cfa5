/** Reads a single tag for a screen that waits for it: a table's, a door's, a shop's. */
import { AppError } from '@/core/errors/appError';
import { NFC } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { NfcCancelled } from '@/platform/nfc/types';
import { refreshNfcStatus } from '@/settings/capabilities/nfcStatus';
import { type ReadTag, readTag } from './nfc/readTag';
import type { OrvikCodePayload } from './ownCodes';

const log = logger('readNfcTag');

type NfcReading =
  | { readonly cancelled: true; readonly hasGoneBack: boolean }
  | {
      readonly cancelled: false;
      /** What a code of our own on the tag stands for. */
      readonly payload?: OrvikCodePayload;
      /** Only the product can have written it. */
      readonly isSealed: boolean;
      readonly rawTag: ReadTag;
    };

interface NfcWishes {
  readonly decode?: boolean;
  /** What to do with the phone, in place of the usual words. */
  readonly description?: string;
  /** What the button says that gives the tag up. */
  readonly leave?: string;
}

/** Fails when the tag can't be read, or NFC is off; people can read the failure's message. */
export async function readNfcTag(
  correlationId: string,
  { decode = true, description, leave }: NfcWishes = {},
): Promise<NfcReading> {
  log.info('Starting NFC read', { correlationId, decode });
  const status = await refreshNfcStatus();
  if (status !== 'ready') {
    const code = status === 'disabled' ? NFC.NFC_NOT_ENABLED : NFC.NFC_NOT_SUPPORTED;
    throw new AppError({ code, message: errMessage(code) });
  }
  try {
    const { tag, decoded } = await readTag({ description, leave }, { decode }, getPartyServices().orvikCodeService);
    return { cancelled: false, payload: decoded?.payload, isSealed: decoded?.encrypted === true, rawTag: tag };
  } catch (cause) {
    if (cause instanceof NfcCancelled) return { cancelled: true, hasGoneBack: cause.hasGoneBack };
    throw new AppError({ code: NFC.NFC_READ_FAILED, message: errMessage(NFC.NFC_READ_FAILED), cause });
  }
}
