/**
 * Seals texts that leave the phone on paper, tags and screens, so that only those with the key can read or
 * write them: AES-GCM-SIV. Phones share one key and have no strong source of chance of their own; this
 * cipher stays safe should two of them ever draw the same iv.
 */
import { gcmsiv } from '@noble/ciphers/aes.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64urlToBuffer, bufferToBase64url } from '@/core/util/base64url';
import { generateId } from '@/core/util/ids';

interface SealedText {
  /** Both are Base64 in the alphabet of addresses. */
  readonly iv: string;
  readonly encrypted: string;
}

/** The key may be any text. */
const cipherOf = (key: string, iv: Uint8Array) => gcmsiv(sha256(utf8ToBytes(key)), iv);

export function encrypt(text: string, key: string): SealedText {
  const iv = hexToBytes(generateId());
  return { iv: bufferToBase64url(iv), encrypted: bufferToBase64url(cipherOf(key, iv).encrypt(utf8ToBytes(text))) };
}

/** Fails for another key, and for a text that was changed on its way. */
export const decrypt = (encrypted: string, key: string, iv: string): string =>
  new TextDecoder().decode(cipherOf(key, base64urlToBuffer(iv)).decrypt(base64urlToBuffer(encrypted)));
