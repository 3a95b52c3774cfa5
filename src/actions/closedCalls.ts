/**
 * Calls that no action may make: those by which people sign in and stay signed in answer with their
 * tokens. Actions come from pages, codes and links, and can send what they learn anywhere.
 */
import { ACTION } from '@/core/errors/codes';
import type { PlainObject } from '@/core/util/objects';
import { CommandError } from './command/commandError';

const GROUP = 'accounts';
/** Stands for whichever server is asked. */
const HOST = 'https://host/';

/** Letter by letter: one escape that means nothing does not hide the others. */
const decode = (path: string): string =>
  path.replace(/%([0-7][\da-f])/gi, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)));

/**
 * The first part of a path is the group of calls. The address is resolved as for the call, and its path
 * then read as a server would: "/./x/../%61ccounts" leads there, and so does "/x%2F..%2Faccounts".
 */
function groupOf(address: string): string | undefined {
  if (!URL.canParse(address, HOST)) return undefined;
  const { protocol, pathname } = new URL(address, HOST);
  if (!protocol.startsWith('http')) return undefined;
  const parts: string[] = [];
  for (const part of decode(pathname).split(/[\\/]+/)) {
    if (part === '..') parts.pop();
    else if (part && part !== '.') parts.push(part);
  }
  return parts[0]?.toLowerCase();
}

/** What is no whole address is a path on the product's own host, also "//accounts". */
const leadsToAccounts = (address: unknown): boolean =>
  typeof address === 'string' && [address, HOST + address].some((reading) => groupOf(reading) === GROUP);

/** For the data of one remote command. */
export const reachesAccounts = ({ endpoint, url }: PlainObject): boolean => [endpoint, url].some(leadsToAccounts);

/** Placeholders may have hidden where the call leads, so this is asked when they are filled. */
export function requireOpenCall(data: PlainObject): void {
  if (reachesAccounts(data)) throw new CommandError(ACTION.ACTION_NO_PERMISSION, 'Actions cannot call this');
}
