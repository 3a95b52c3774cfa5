/**
 * Addresses as everybody reads them. A text can be read in several ways ("https://one\@other/"), so it is read once,
 * here, and whoever sends, opens, downloads, connects or asks takes only what came of that.
 */
declare const READ: unique symbol;

/** Written out as it was read. What is put together with one is a text again, and has to be read anew. */
export type Address = string & { readonly [READ]: true };

/** Apps may have an underscore in the name before the colon, which no reader of addresses takes. */
const APP_NAME = /^\s*[a-z][\w+.-]*(?=:)/i;

function parse(text: string): URL {
  return new URL(text.replace(APP_NAME, (name) => name.replaceAll('_', '-')));
}

/** Behind a host of the web, which is the same one without it. */
const LAST_DOT = /^((?:http|ws)s?:\/\/[^/?#]*[^/?#@.])\.(?=(?::\d+)?(?:[/?#]|$))/;

export function readAddress(text: string): Address | undefined {
  try {
    const { href, host } = parse(text);
    if (isDisguised(host)) return undefined;
    const name = APP_NAME.exec(text)?.[0].trim().toLowerCase() ?? '';
    return (name + href.slice(name.length)).replace(LAST_DOT, '$1') as Address;
  } catch {
    // Asked for each address anew, Node's `canParse` comes to refuse letters such as "ü".
    return undefined;
  }
}

/** Invisible characters, which the system leaves out of a host when it opens an address. */
const UNSEEN =
  /[\u00ad\u115f\u1160\u180e\u200b-\u200f\u202a-\u202e\u2060-\u206f\u3164\ufeff\uffa0]|\u034f|[\u180b-\u180d]|[\ufe00-\ufe0f]/g;
const PLAIN = /^[\x21-\x7e]*$/;

/** Greek, Cyrillic, Armenian and Cherokee have letters that look like plain ones. No registry lets a name mix them. */
const LOOKALIKE = /[\u0370-\u058f\u13a0-\u13ff\u1f00-\u1fff]/;
const isMixed = (name: string): boolean => /[a-z]/i.test(name) && LOOKALIKE.test(name);

/**
 * Phones leave all letters of a host as they are. The system then takes "ｏ" or "①" for plain ones, and people do so with
 * the "о" of Russian.
 */
const isDisguised = (host: string): boolean =>
  !PLAIN.test(host) && (PLAIN.test(host.normalize('NFKC').replace(UNSEEN, '')) || host.split('.').some(isMixed));

/** For addresses that have to be some. */
export function addressOf(text: string): Address {
  const address = readAddress(text);
  if (!address) throw new Error('This is no address');
  return address;
}

/** With its port, if that isn't the usual one. */
export const hostOf = (address: Address): string => parse(address).host;

const HOME_NAME = /^[^.]*$|\.(?:local|localhost|lan|home|internal|home\.arpa)$/;
const HOME_NUMBER =
  /^(?:0|10|127|169\.254|192\.168|172\.(?:1[6-9]|2\d|3[01])|100\.(?:6[4-9]|[7-9]\d|1[01]\d|12[0-7]))\.[\d.]+$/;
/** The phone itself, its neighbours, and numbers of the other kind in disguise. */
const HOME_V6 = /^\[(?:::|f[cd]|fe[89ab])/;

/** Others name an app, and what comes after that is for the app. */
export const isOnWeb = (address: Address): boolean => /^(?:http|ws)s?:/.test(address);

/** Pages of one origin can read and script each other, whatever their paths say. */
export function isSameOrigin(page: string, other: string): boolean {
  const [one, another] = [page, other].map((text) => {
    const address = readAddress(text);
    return address && isOnWeb(address) ? new URL(address).origin : undefined;
  });
  return one !== undefined && one === another;
}

/** What stands in somebody's home or shop, and the phone itself. */
export function isPrivate(address: Address): boolean {
  if (!isOnWeb(address)) return false;
  const name = new URL(address).hostname;
  return name.startsWith('[') ? HOME_V6.test(name) : HOME_NAME.test(name) || HOME_NUMBER.test(name);
}
