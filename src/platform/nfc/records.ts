/** What tags say, by the forum's rules for links and texts. */
import type { NfcRecord } from './types';

const WELL_KNOWN = 1;
const LINK = 0x55;
const TEXT = 0x54;

/** Links save room by a number for how they begin. */
const BEGINNINGS = [
  '',
  'http://www.',
  'https://www.',
  'http://',
  'https://',
  'tel:',
  'mailto:',
  'ftp://anonymous:anonymous@',
  'ftp://ftp.',
  'ftps://',
  'sftp://',
  'smb://',
  'nfs://',
  'ftp://',
  'dav://',
  'news:',
  'telnet://',
  'imap:',
  'rtsp://',
  'urn:',
  'pop:',
  'sip:',
  'sips:',
  'tftp:',
  'btspp://',
  'btl2cap://',
  'btgoep://',
  'tcpobex://',
  'irdaobex://',
  'file://',
  'urn:epc:id:',
  'urn:epc:tag:',
  'urn:epc:pat:',
  'urn:epc:raw:',
  'urn:epc:',
  'urn:nfc:',
] as const;

const toBytes = (text: string): number[] => [...new TextEncoder().encode(text)];
const toText = (bytes: readonly number[]): string => new TextDecoder().decode(Uint8Array.from(bytes));

export function linkRecord(link: string): NfcRecord {
  const found = BEGINNINGS.findIndex((beginning) => beginning !== '' && link.startsWith(beginning));
  const code = Math.max(0, found);
  return { tnf: WELL_KNOWN, type: [LINK], payload: [code, ...toBytes(link.slice(BEGINNINGS[code]?.length))] };
}

export function textRecord(text: string, language = 'en'): NfcRecord {
  return { tnf: WELL_KNOWN, type: [TEXT], payload: [language.length, ...toBytes(language), ...toBytes(text)] };
}

/** A text's first byte holds the length of its language's name, and its highest bit that two bytes make a letter. */
function readText([status = 0, ...rest]: readonly number[]): string {
  const text = rest.slice(status & 0x3f);
  if (!(status & 0x80)) return toText(text);
  const letters = text.flatMap((byte, at) => (at % 2 ? [] : [byte * 256 + (text[at + 1] ?? 0)]));
  return String.fromCharCode(...letters);
}

/** What a person would read. All but links are taken for texts. */
export function readRecord({ type, payload }: Pick<NfcRecord, 'type' | 'payload'>): string {
  if (payload.length === 0) return '';
  const isLink = type.length === 1 && type[0] === LINK;
  return isLink ? (BEGINNINGS[payload[0] ?? 0] ?? '') + toText(payload.slice(1)) : readText(payload);
}
