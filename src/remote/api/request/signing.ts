/** Signs what the backend, or a brand's sign-on page, is told. */
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { bufferToBase64url } from '@/core/util/base64url';
import type { PlainObject } from '@/core/util/objects';

const HOUR_SECONDS = 3600;

const toUrlPart = (text: string): string => bufferToBase64url(utf8ToBytes(text));

const HEADER = toUrlPart(JSON.stringify({ alg: 'HS256', typ: 'JWT' }));

/** A JSON Web Token of the payload, signed with the key and good for the given seconds. */
export function encodeJWT(payload: PlainObject, key: string, lifetimeSeconds = HOUR_SECONDS): string {
  const iat = Math.floor(Date.now() / 1000);
  const claims = JSON.stringify({ ...payload, iat, exp: iat + lifetimeSeconds });
  const content = `${HEADER}.${toUrlPart(claims)}`;
  return `${content}.${bufferToBase64url(hmac(sha256, utf8ToBytes(key), utf8ToBytes(content)))}`;
}

/** Proves that a request without a sign-in comes from this app; the time keeps it from being used later. */
export const generateAccountSignature = (installationId: string, time: number, secret: string): string =>
  encodeJWT({ installationId, time }, secret);
