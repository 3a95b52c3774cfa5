/**
 * Tells what the app itself has shown from what only looks like it. On Android any app, and any page in the browser, can
 * start this one with a "pressed notification" of its own making. What the app shows carries a seal over its data, by a
 * key that stays in the phone's store and goes with the person. Without one, a press is somebody's link.
 */
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { bufferToBase64url } from '@/core/util/base64url';
import type { PlainObject } from '@/core/util/objects';
import { randomKey } from '@/platform/randomKey';
import { NotificationEventType } from './notificationRecord';
import { type PushPayload, readPayload } from './pushPayload';

const KEY = 'seal';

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

function isOurs({ seal, ...data }: PlainObject): boolean {
  const own = sealOf(data);
  return seal === own || store().getBoolean(own) === true;
}

/** For what the phone's own list holds. Earlier versions have scheduled it without a seal. */
export function vouchFor(data: PlainObject): void {
  if (!isOurs(data)) store().set(sealOf(data), true);
}

/** It leads where a link does, and what it brings along is fetched in place of being believed. */
const asLink = ({ sync, nav, options, ...payload }: PushPayload): PushPayload => {
  const asker = { open: 'link' } as const;
  return {
    ...payload,
    nav: nav && { ...nav, asker },
    options: { ...options, ...(sync !== undefined && { sync: 'all' }) },
    asker,
  };
};

/** What arrives has come from the server; a press can come from anybody. */
export function payloadOf(data: PlainObject, eventType: NotificationEventType): PushPayload | undefined {
  const payload = readPayload(data);
  return payload && eventType === NotificationEventType.OPENED && !isOurs(data) ? asLink(payload) : payload;
}
