/**
 * Whose word a notification is.
 *
 * A press can come from anybody. On Android the system starts the app for it by an intent, and every app on the phone may
 * send one that looks the same: to the app's own screen with "google.message_id" among its extras, or to the receivers of
 * the libraries, which other apps may start. So what the app shows carries a seal over its data, by a key that stays in
 * the phone's store and goes with the person. Without one, a press is somebody's link. That holds for the server's messages
 * with a text, too: the phone shows them by itself, and the app sees them first when they are pressed.
 *
 * A message that reaches the app by itself is the server's word. The receivers for those are closed to other apps, or ask
 * for a permission that Google's services alone hold. A phone without these services lets any app take that permission,
 * but it never gets a token: there nothing comes of an arrival. On iPhones no other app can pass for Apple's service.
 */
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { bufferToBase64url } from '@/core/util/base64url';
import type { PlainObject } from '@/core/util/objects';
import { randomKey } from '@/platform/randomKey';
import { type PushPayload, readPayload } from '../pushPayload';
import { isServed } from '../pushReturn';
import { NotificationEventType } from './notificationRecord';

const KEY = 'seal';
/** No push service carries half as much. An intent has room for thousands of dialogs, one after the other. */
const LONGEST = 8192;

const store = () => openStore(MMKV_INSTANCE_IDS.NOTIFICATION_GUARD);

function readKey(): string {
  const known = store().getString(KEY);
  if (known) return known;
  const made = randomKey();
  store().set(KEY, made);
  return made;
}

const sealOf = (data: PlainObject): string =>
  bufferToBase64url(hmac(sha256, utf8ToBytes(readKey()), utf8ToBytes(JSON.stringify(data))));

export const withSeal = ({ seal: _former, ...data }: PlainObject): PlainObject => ({ ...data, seal: sealOf(data) });

const isOurs = ({ seal, ...data }: PlainObject): boolean => seal === sealOf(data);

/** What somebody else wanted stays theirs when the app shows it. */
export const markStrange = (data: PlainObject, { asker }: Pick<PushPayload, 'asker'> = {}): PlainObject =>
  asker ? { ...data, isStrange: true } : data;

/** It leads where a link does, and what it brings along is fetched in place of being believed. */
const asLink = ({ sync, nav, options, ...payload }: PushPayload): PushPayload => {
  const asker = { open: 'notification' } as const;
  return {
    ...payload,
    nav: nav && { ...nav, asker },
    options: { ...options, ...(sync !== undefined && { sync: 'all' }) },
    asker,
  };
};

export function payloadOf(data: PlainObject, eventType: NotificationEventType): PushPayload | undefined {
  const payload = readPayload(data);
  const isOfServer = eventType !== NotificationEventType.OPENED && isServed();
  if (!payload || isOfServer || (isOurs(data) && data.isStrange !== true)) return payload;
  return JSON.stringify(data).length > LONGEST ? undefined : asLink(payload);
}
