/**
 * The product's own codes: links that stand for an action. They are printed, written to tags, shown on
 * screens and opened like any other link.
 *
 *     https://<code host>/<id>?p=…   the action, sealed with the product's key
 *     https://<code host>/<id>?q=…   the action for anybody to read, and for anybody to write
 *     https://<code host>/<id>?o=…   a token, for which the server hands the action out once
 *     https://<code host>/<id>       the server knows the action
 */

import { type CommandData, sealed } from '@/actions/command/data';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { readDate } from '@/core/time/readTime';
import { base64urlToText, textToBase64 } from '@/core/util/base64url';
import { getField, isObject } from '@/core/util/objects';
import { getOrvikCodeEncryptionKey } from '@/data/secure/appCredentials';
import { isLinkWord } from '@/links/words';

/** What a code stands for. */
export interface OrvikCodePayload {
  readonly id?: string;
  readonly object?: string;
  readonly action?: string;
  readonly data?: CommandData;
  /** Run with the command; never empty. */
  readonly actions?: readonly unknown[];
  readonly minAppVersion?: string;
  /** Whoever uses the code needs a card of one of `cardMasters`. */
  readonly cardRequired?: boolean;
  readonly cardMasters?: readonly string[];
  readonly startTime?: Date;
  readonly endTime?: Date;
  readonly callback?: unknown;
}

/** What a code is made from. */
export type WrittenPayload = Omit<OrvikCodePayload, 'data'> & { readonly data?: object };

const { host, otherHosts } = BASE_SETTINGS.App.ownCodes;

const isCodeHost = (name: string): boolean =>
  name === host || name.endsWith(`.${host}`) || otherHosts.some((other) => other === name);

export function isOrvikCode(text: string): boolean {
  const [, name = '', word = ''] = /^https?:\/\/([\w.-]+)\/(?=.)([^/?#]*)/.exec(text) ?? [];
  return isCodeHost(name) && !isLinkWord(word);
}

/** What else stands in the text is left out. Fails for what is no JSON object. */
export function parsePayload(json: string): OrvikCodePayload {
  const given: unknown = JSON.parse(json);
  if (!isObject(given)) throw new Error('Invalid OrvikCode payload');
  const { callback } = given;
  const actions = getField(given, 'actions', 'list');
  const payload: OrvikCodePayload = {
    id: getField(given, 'id', 'text'),
    object: getField(given, 'object', 'text'),
    action: getField(given, 'action', 'text'),
    data: isObject(given.data) ? sealed(given.data) : undefined,
    actions: actions?.length ? actions : undefined,
    minAppVersion: getField(given, 'minAppVersion', 'text'),
    cardRequired: getField(given, 'cardRequired', 'flag'),
    cardMasters: getField(given, 'cardMasters', 'list')?.filter((id) => typeof id === 'string'),
    startTime: readDate(given.startTime),
    endTime: readDate(given.endTime),
    callback,
  };
  return Object.fromEntries(Object.entries(payload).filter(([, value]) => value !== undefined));
}

export const encodePayload = (payload: WrittenPayload): string => textToBase64(JSON.stringify(payload));

export const decodePayload = (encoded: string): OrvikCodePayload => parsePayload(base64urlToText(encoded));

/** Few people ever meet a sealed code, and the cipher is big. */
const loadCipher = () => import('@/core/crypto/codeCipher');

async function readKey(fallback: string): Promise<string> {
  const key = await getOrvikCodeEncryptionKey(fallback);
  if (!key) throw new Error('OrvikCode encryption key is required');
  return key;
}

/** The payload as the parameter `p` carries it. */
export async function encryptParameter(payload: WrittenPayload, fallbackKey = ''): Promise<string> {
  const { encrypt } = await loadCipher();
  const { iv, encrypted } = encrypt(JSON.stringify(payload), await readKey(fallbackKey));
  return `${iv}:${encrypted}`;
}

/** The payload's JSON behind the parameter `p`. */
export async function decryptParameter(parameter: string, fallbackKey = ''): Promise<string> {
  const [iv, encrypted] = decodeURIComponent(parameter).split(':');
  if (!iv || !encrypted) throw new Error('Invalid encrypted parameter format');
  const { decrypt } = await loadCipher();
  return decrypt(encrypted, await readKey(fallbackKey), iv);
}

/** A code that anybody can write: what a page asks for must not pass for the product's own. */
export function buildOpenCode(id: string, payload: WrittenPayload, wantedHost = host): string {
  const query = `${encodeURIComponent(id)}?q=${encodeURIComponent(encodePayload(payload))}`;
  return `https://${isCodeHost(wantedHost) ? wantedHost : host}/${query}`;
}
