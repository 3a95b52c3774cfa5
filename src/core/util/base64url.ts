/** Bytes as texts that fit into addresses, tokens and passkeys. */

const TO_URL: Readonly<Record<string, string>> = { '+': '-', '/': '_', '=': '' };

/** In the standard alphabet. */
export const bytesToBase64 = (bytes: Uint8Array): string =>
  btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));

export const bufferToBase64url = (bytes: Uint8Array): string =>
  bytesToBase64(bytes).replace(/[+/=]/g, (sign) => TO_URL[sign] ?? '');

/** In the standard alphabet, for readers that know no other. */
export const textToBase64 = (text: string): string => bytesToBase64(new TextEncoder().encode(text));

/** Fails for what is no such text. Takes the standard alphabet, too. */
export const base64urlToBuffer = (text: string): Uint8Array =>
  Uint8Array.from(atob(text.replace(/-/g, '+').replace(/_/g, '/')), (character) => character.charCodeAt(0));

export const base64urlToText = (text: string): string => new TextDecoder().decode(base64urlToBuffer(text));
