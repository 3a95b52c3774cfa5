import type { Language } from '@/core/i18n/languages';

const KANA = /[\u3040-\u30FA\u30FC-\u30FF\u31F0-\u31FF\uFF66-\uFF9F]/;
const HANGUL = /[\u1100-\u11FF\u3130-\u318F\uAC00-\uD7AF]/;
// The last range is the leading half of the rarer ideographs, which take two code units.
const IDEOGRAPH = /[\u3400-\u4DBF\u4E00-\u9FFF\uF900-\uFAFF\uD840-\uD888]/;

/** The language that the script of a text suggests; Chinese counts as traditional. */
export function detectLanguage(text: string): Language {
  if (KANA.test(text)) return 'ja';
  if (HANGUL.test(text)) return 'ko';
  return IDEOGRAPH.test(text) ? 'zh-Hant' : 'en';
}

export function containsCJK(text: string): boolean {
  return detectLanguage(text) !== 'en';
}

export function isNumberOnly(text: string): boolean {
  return /^\d+$/.test(text);
}

export function isEmail(text: string): boolean {
  return /^[^\s@."(),:;<>[\]\\]+(?:\.[^\s@."(),:;<>[\]\\]+)*@(?:[^\s@./:?#]+\.)+[^\s@./:?#]{2,}$/.test(text);
}

/** Drops every character that means something in a regular expression. */
export function cleanStringForRegex(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|]/g, '');
}

/** As most people type it: "Côte" is found by "cote". Japanese and Korean letters stay whole. */
export const withoutAccents = (text: string): string =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .normalize('NFC');

export const capitalized = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** "health_and-beauty" becomes "Health And Beauty". */
export function formatSnakeKebabToTitle(tag: string): string {
  return tag
    .split(/[\s_-]+/)
    .filter(Boolean)
    .map(capitalized)
    .join(' ');
}

export function truncate(text: string, length = 100): string {
  if (text.length <= length) return text;
  // Never cut through a character that takes two code units.
  const end = /[\uD800-\uDBFF]/.test(text.charAt(length - 2)) ? length - 2 : length - 1;
  return `${text.slice(0, end).trimEnd()}…`;
}

/** Marks that can't be seen, or that turn what follows around. Some scripts join their letters by two of them. */
const UNSEEN = /(?![\u200c\u200d])[\p{C}\s]+/gu;
/** For texts that somebody else has written, among the app's own. */
export const onOneLine = (text: string): string => text.replace(UNSEEN, ' ').trim();

/** Where no frame can say it: what screen readers call the whole by, and what the phone itself shows. */
export function spokenBy<Words extends string | undefined>(speaker: string | undefined, words: Words): string | Words {
  if (!speaker || !words) return speaker || words;
  const line = onOneLine(words);
  // A brand whose name is "Or" could go on as the app.
  const saysSo = line.startsWith(speaker) && !/^[\p{L}\p{N}]/u.test(line.slice(speaker.length));
  return saysSo ? line : `${speaker}: ${line}`;
}

/** With these something else begins: an address, a number to call, another line or sentence. */
const BEYOND_NAMES = /[\n\r\u2028/\\|:;!?<>=#*@]|\+?\d{4}|(?<=\p{L}{5})\. /u;
const LONGEST_NAME = 40;

/** Of somebody else, who has chosen it: the app says it in sentences of its own. A phone number can stand for one. */
export function cleanName(given: string): string {
  const [begun = ''] = given.trim().split(BEYOND_NAMES, 1);
  const name = /\p{L}/u.test(begun) ? begun : given;
  return truncate(onOneLine(name), LONGEST_NAME);
}

/** A text for any value: records and lists as JSON, nothing for null. */
export function toDisplayString(value: unknown): string {
  if (typeof value === 'string') return value;
  if (value === null || value === undefined) return '';
  if (typeof value !== 'object') return String(value);
  try {
    return JSON.stringify(value) ?? '';
  } catch {
    // A record that refers to itself.
    return Object.prototype.toString.call(value);
  }
}

/** For a text that stands for itself within an expression. */
export const escapeRegExp = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
