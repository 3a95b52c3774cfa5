/**
 * Guards small writable tags against others' writing, in their own language. A tag's last four pages say from
 * which page on it is guarded, how, by which password, and what it answers to the right one.
 */
import { AppError } from '@/core/errors/appError';
import { NFC } from '@/core/errors/codes';
import type { RawTag } from '@/platform/nfc/types';

const READ = 0x30;
const WRITE = 0xa2;
const AUTHENTICATE = 0x1b;

/** What a written page is confirmed by. */
const DONE = 0x0a;
const READ_LENGTH = 16;
const UNGUARDED = 0xff;
const FIRST_USER_PAGE = 4;
/** Set: reading needs the password, too. */
const GUARDS_READING = 0x80;

/** What our tags answer to the right password. One that answers otherwise was protected by somebody else. */
const ACKNOWLEDGE = [0x4f, 0x52] as const;

/** The first of the last four pages, by the size that a tag names. */
const SETTINGS_PAGE: ReadonlyMap<number, number> = new Map([
  [0x06, 16],
  [0x10, 37],
  [0x12, 41],
  [0x3e, 131],
  [0x6d, 227],
]);

async function read(tag: RawTag, page: number): Promise<readonly number[]> {
  const answer = await tag.exchange([READ, page]);
  if (answer.length < READ_LENGTH) throw new Error(`Page ${page} was not read`);
  return answer;
}

/** Some phones hand a tag's refusal over as an answer, others as a failure. */
async function write(tag: RawTag, page: number, bytes: readonly number[]): Promise<void> {
  const answer = await tag.exchange([WRITE, page, ...bytes]);
  if (answer.length === 1 && answer[0] !== DONE) throw new Error(`Page ${page} was not written`);
}

/** Four bytes: more of a password does not count, a shorter one is filled up. */
const toBytes = (password: string): readonly number[] =>
  [0, 1, 2, 3].map((index) => (password.charCodeAt(index) || 0) & 0xff);

async function readSettings(tag: RawTag) {
  const size = (await read(tag, 0))[14] ?? 0;
  const page = SETTINGS_PAGE.get(size);
  if (page === undefined) throw new Error(`Unsupported NTAG type for password operation (cc2=${size})`);
  const settings = await read(tag, page);
  return { page, settings, isProtected: settings[3] !== UNGUARDED };
}

async function authenticate(tag: RawTag, password: string): Promise<void> {
  const answer = await tag.exchange([AUTHENTICATE, ...toBytes(password)]).catch(() => []);
  if (ACKNOWLEDGE.some((byte, index) => answer[index] !== byte)) throw new AppError({ code: NFC.NFC_AUTH_FAILED });
}

/** Fails for a tag that is protected by another password. */
export async function setPassword(tag: RawTag, password: string) {
  const { page, settings, isProtected } = await readSettings(tag);
  if (isProtected) {
    await authenticate(tag, password);
    return { passwordSet: false, alreadyProtected: true, authenticated: true };
  }
  const [access = 0, ...reserved] = settings.slice(4, 8);
  await write(tag, page + 3, [...ACKNOWLEDGE, ...settings.slice(14, 16)]);
  await write(tag, page + 2, toBytes(password));
  await write(tag, page + 1, [access & ~GUARDS_READING, ...reserved]);
  // Last: broken off before this, the tag stays open.
  await write(tag, page, [...settings.slice(0, 3), FIRST_USER_PAGE]);
  return { passwordSet: true };
}

export async function removePassword(tag: RawTag, password: string) {
  const { page, settings, isProtected } = await readSettings(tag);
  if (!isProtected) return { passwordRemoved: false, wasProtected: false };
  await authenticate(tag, password);
  await write(tag, page, [...settings.slice(0, 3), UNGUARDED]);
  return { passwordRemoved: true };
}
