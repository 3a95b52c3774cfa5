/**
 * Whether a request may go out again, and the key by which the server knows it then. Nobody who calls decides that:
 * it is in the catalogue of calls as the app was built with it, which the server's settings can't loosen.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { AppError } from '@/core/errors/appError';
import { ACTION } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { ENDPOINTS, type Repeat } from '@/core/settings/endpoints';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { bufferToBase64url } from '@/core/util/base64url';
import { generateId, timeOfId } from '@/core/util/ids';
import { getValue } from '@/core/util/objects';
import { isVerdict, isVerdictOnEarlier, lastWord } from '../verdict';
import { CallResult, type RemoteCallOptions, type RemoteRequest } from './types';

const log = logger('HttpClient');

const isQuestion = (method: string): boolean => /^(?:GET|HEAD)$/i.test(method);

export function repeatOfCall(name: string, { method }: RemoteRequest): Repeat {
  const word = getValue(ENDPOINTS, `${name}.repeat`);
  if (word === 'free' || word === 'keyed') return word;
  return word === undefined && isQuestion(method) ? 'free' : 'never';
}

/** Of a request that stands in no catalogue. Our own servers know keys; of others only its sender can say so. */
export function repeatOfRaw({ method, idempotencyKey }: RemoteRequest, isOwn: boolean): Repeat {
  if (isQuestion(method)) return 'free';
  return isOwn || idempotencyKey ? 'keyed' : 'never';
}

const store = () => openStore(MMKV_INSTANCE_IDS.DEFERRED_OPERATIONS);

/** Not the content itself: it holds what people write. A later version of the app has to find it again. */
function noteOf({ method, uri, body }: RemoteRequest, seen: string | undefined): string {
  const meant = [method, uri, body, ...(seen ? [seen] : [])];
  return `unanswered_${bufferToBase64url(sha256(utf8ToBytes(JSON.stringify(meant))))}`;
}

const stillUnsure = (cause: unknown): unknown =>
  new AppError({ code: ACTION.ACTION_PROCESSING, message: 'Nobody knows what became of an earlier try', cause });

/** A one-time code has lapsed by then, and a guest who checks in has been away. */
const SOON_MS = 5 * 60_000;

/** The key of the try that the same request repeats. */
function findEarlier(note: string, listedAs: string | undefined): string | undefined {
  const key = store().getString(note);
  const isSoonOver = getValue(ENDPOINTS, `${listedAs}.until`) === 'minutes';
  return key && isSoonOver && Date.now() - timeOfId(key) > SOON_MS ? undefined : key;
}

/**
 * Sends what must not happen twice. Until the server has decided, the same request is the same try and has the same
 * key, whoever repeats it: the client, the queue after a restart of the app, or the person by another tap.
 */
export async function sendWithKey(
  request: RemoteRequest,
  send: (keyed: RemoteRequest) => Promise<unknown>,
  { listedAs, seen }: Pick<RemoteCallOptions, 'seen'> & { readonly listedAs?: string } = {},
): Promise<unknown> {
  if (request.idempotencyKey) return send(request);
  const note = noteOf(request, seen);
  const earlier = findEarlier(note, listedAs);
  const idempotencyKey = earlier ?? generateId();
  try {
    store().set(note, idempotencyKey);
  } catch (cause) {
    log.warn('http.key.not_kept', {}, cause);
  }
  try {
    const reply = await send({ ...request, idempotencyKey });
    const isSent = reply !== CallResult.DEFERRED && reply !== CallResult.IN_FLIGHT;
    if (isSent) store().delete(note);
    return reply;
  } catch (cause) {
    const isOver = earlier ? isVerdictOnEarlier(cause) : isVerdict(cause);
    if (isOver) store().delete(note);
    throw earlier ? lastWord(stillUnsure(cause), cause) : cause;
  }
}
