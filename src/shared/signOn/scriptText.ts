/**
 * A value as the inside of a text in a script, whichever quotes the script has around it. What
 * people are called goes into brands' login scripts: no name may end the text and run.
 */
import { fillPlaceholders } from '@/core/util/templates';

const ESCAPES: Readonly<Record<string, string>> = {
  '\n': '\\n',
  '\r': '\\r',
  '\u2028': '\\u2028',
  '\u2029': '\\u2029',
  '<': '\\u003c',
};

export const escapeForScript = (value: string): string =>
  value.replace(/[\\'"`$\n\r\u2028\u2029<]/g, (character) => ESCAPES[character] ?? `\\${character}`);

/** A login script with what it is to type in: "{{person.givenName}}". */
export const renderScript = (script: string, context: unknown): string =>
  fillPlaceholders(script, context, escapeForScript);
