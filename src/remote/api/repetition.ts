/**
 * Whether a request may go out again, and the key by which the server knows it then. Nobody who calls decides that:
 * it is in the catalogue of calls as the app was built with it, which the server's settings can't loosen.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { AppError } from '@/core/errors/appError';
import { ACTION } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { ENDPOINTS, type EndpointDescriptor, type Repeat } from '@/core/settings/endpoints';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { bufferToBase64url } from '@/core/util/base64url';
import { generateId, timeOfId } from '@/core/util/ids';
import { getValue, isObject } from '@/core/util/objects';
import { isVerdict, isVerdictOnEarlier, lastWord } from '../verdict';
import { tracesOf } from './traces';
import { CallResult, type RemoteBody, type RemoteCallOptions, type RemoteRequest } from './types';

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

/** Not the content itself: it holds what people write. */
const noteOf = ({ method, uri, body }: RemoteRequest): string =>
  `unanswered_${bufferToBase64url(sha256(utf8ToBytes(JSON.stringify([method, uri, body]))))}`;

const stillUnsure = (cause: unknown): unknown =>
  new AppError({ code: ACTION.ACTION_PROCESSING, message: 'Nobody knows what became of an earlier try', cause });

/** A one-time code has lapsed by then, and a guest who checks in has been away. */
const SOON_MS = 5 * 60_000;

interface Try {
  readonly key: string;
  /** Ids of what was there before it, of the records that it can have made. */
  readonly known: readonly string[];
}

interface Meaning extends Pick<RemoteCallOptions, 'isDecided'> {
  /** Its name in the catalogue. */
  readonly listedAs?: string;
  readonly fields?: RemoteBody;
}

/** The try that the same request repeats, or a new one: the catalogue of calls says how long it does so. */
function findTry(
  note: string,
  { listedAs, fields, isDecided = false }: Meaning,
): Try & { readonly isEarlier: boolean } {
  const until = listedAs && (getValue(ENDPOINTS, `${listedAs}.until`) as EndpointDescriptor['until']);
  const traces = until && isObject(fields) ? tracesOf(until, fields) : [];
  const [key, ...known] = store().getString(note)?.split(' ') ?? [];
  const isLearnt = traces.some(({ id, isOver }) => !known.includes(id) && (isOver || isDecided));
  const isLate = until === 'minutes' && key !== undefined && Date.now() - timeOfId(key) > SOON_MS;
  if (key && !isLearnt && !isLate) return { key, known, isEarlier: true };
  return { key: generateId(), known: traces.map(({ id }) => id), isEarlier: false };
}

/**
 * Sends what must not happen twice. Until the server has decided, the same request is the same try and has the same
 * key, whoever repeats it: the client, the queue after a restart of the app, or the person by another tap. It is a new
 * one as soon as the person can only mean it anew.
 */
export async function sendWithKey(
  request: RemoteRequest,
  send: (keyed: RemoteRequest) => Promise<unknown>,
  meaning: Meaning = {},
): Promise<unknown> {
  if (request.idempotencyKey) return send(request);
  const note = noteOf(request);
  const { key: idempotencyKey, known, isEarlier } = findTry(note, meaning);
  try {
    store().set(note, [idempotencyKey, ...known].join(' '));
  } catch (cause) {
    log.warn('http.key.not_kept', {}, cause);
  }
  try {
    const reply = await send({ ...request, idempotencyKey });
    const isSent = reply !== CallResult.DEFERRED && reply !== CallResult.IN_FLIGHT;
    if (isSent) store().delete(note);
    return reply;
  } catch (cause) {
    const isOver = isEarlier ? isVerdictOnEarlier(cause) : isVerdict(cause);
    if (isOver) store().delete(note);
    throw isEarlier ? lastWord(stillUnsure(cause), cause) : cause;
  }
}
