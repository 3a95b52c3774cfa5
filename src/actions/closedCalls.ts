/**
 * Calls that no action may make: those by which people sign in and stay signed in answer with their
 * tokens. Actions come from pages, codes and links, and can send what they learn anywhere.
 */
import { ACTION } from '@/core/errors/codes';
import type { PlainObject } from '@/core/util/objects';
import { CommandError } from './command/commandError';

const GROUP = 'accounts';

function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** The first part of a path is the group of calls. Read as a server would: "/./x/../%61ccounts" leads there, too. */
function leadsToAccounts(address: unknown): boolean {
  if (typeof address !== 'string') return false;
  // The query goes first: an escaped "?" is part of the path.
  const path = decode(address.replace(/[?#].*$/s, ''))
    .replace(/[\t\r\n]/g, '')
    .trim()
    .replace(/^https?:[\\/]*[^\\/?#]*/i, '');
  const parts: string[] = [];
  for (const part of path.split(/[\\/]+/)) {
    if (part === '..') parts.pop();
    else if (part && part !== '.') parts.push(part);
  }
  return parts[0]?.toLowerCase() === GROUP;
}

/** For the data of one remote command. */
export const reachesAccounts = ({ endpoint, url }: PlainObject): boolean => [endpoint, url].some(leadsToAccounts);

/** Placeholders may have hidden where the call leads, so this is asked when they are filled. */
export function requireOpenCall(data: PlainObject): void {
  if (reachesAccounts(data)) throw new CommandError(ACTION.ACTION_NO_PERMISSION, 'Actions cannot call this');
}
