/**
 * The way back from an address to a call of the catalogue. Addresses on the product's own servers come from pages,
 * codes and links, too, and what is asked of them must be what the server then does. So a path is read here as any
 * server on the way may read it, once, and goes out as it was read.
 */
import { ENDPOINTS } from '@/core/settings/endpoints';
import { isObject } from '@/core/util/objects';
import type { RemoteSettings } from '../types';
import { isEndpoint } from './endpoints';
import { ownHosts } from './ownHosts';

export interface ListedCall {
  /** As in the catalogue, with its group: "Cards.paySend". */
  readonly name: string;
  readonly method: string;
  /** "{name}" stands for any part. */
  readonly parts: readonly string[];
}

export function callsIn(catalogue: object, path = ''): ListedCall[] {
  return Object.entries(catalogue).flatMap(([key, entry]) => {
    if (isEndpoint(entry)) {
      const parts = entry.uri
        .replace(/[?#].*/, '')
        .split('/')
        .filter(Boolean);
      return { name: path + key, method: entry.method.toUpperCase(), parts };
    }
    return isObject(entry) ? callsIn(entry, `${path}${key}.`) : [];
  });
}

/** One escape that means nothing does not hide the others. */
const decode = (path: string): string =>
  path.replace(/(?:%[\da-f]{2})+/gi, (escapes) => {
    try {
      return decodeURIComponent(escapes);
    } catch {
      return escapes.replace(/%([0-7][\da-f])/gi, (_, code: string) => String.fromCharCode(Number.parseInt(code, 16)));
    }
  });

function partsOf(path: string): readonly string[] {
  const parts: string[] = [];
  for (const part of path.split(/[\\/]+/)) {
    if (part === '..') parts.pop();
    else if (part && part !== '.') parts.push(part);
  }
  return parts;
}

/** The last first. Gateways read escapes before the server reads them again: "%2563ards", "%63ards", "cards". */
function readingsOf(path: string): ReadonlyArray<readonly string[]> {
  const decoded = decode(path);
  return [...(decoded === path ? [] : readingsOf(decoded)), partsOf(path)];
}

const isBegin = (base: readonly string[], parts: readonly string[]): boolean =>
  base.every((part, index) => part === parts[index]);
const isPlaceholder = (part = ''): boolean => part.startsWith('{');

/** Some servers take what follows a semicolon for a remark, and most don't care for capitals. */
const wordOf = (part = ''): string => part.replace(/;.*/, '').toLowerCase();

export interface OwnCall {
  /** To be sent as it stands here. */
  readonly address: string;
  /** The path without any escape. */
  readonly path: string;
  /** With which calls of the catalogue begin, too. Without one the path leads to a service of some brand. */
  readonly word?: string;
  /** What the call does, if the catalogue knows it. */
  readonly name?: string;
  /** What stands in the path for the names in braces. */
  readonly named: readonly string[];
}

export function readOwnCall(address: string, method: string, settings: RemoteSettings): OwnCall {
  const { origin, pathname, search } = new URL(address);
  const calls = [ENDPOINTS, settings.getAPIs()].flatMap((catalogue) => callsIn(catalogue));
  const words = new Set(calls.map(({ parts }) => wordOf(parts[0])));
  const readings = readingsOf(pathname);
  // A host can have a path of its own, after which the call's begins.
  const bases = [[], ...ownHosts(settings).map((host) => partsOf(host.pathname))];
  const found = readings
    .flatMap((reading) => bases.map((base) => ({ reading, base })))
    .find(({ reading, base }) => isBegin(base, reading) && words.has(wordOf(reading[base.length])));
  if (!found) return { address: origin + pathname + search, path: (readings[0] ?? []).join('/'), named: [] };

  const { reading, base } = found;
  const parts = reading.slice(base.length);
  const isSame = (part: string, index: number) => part.toLowerCase() === parts[index]?.toLowerCase();
  const call = calls.find(
    (known) =>
      known.method === method &&
      known.parts.length === parts.length &&
      known.parts.every((part, index) => isPlaceholder(part) || isSame(part, index)),
  );
  return {
    address: `${origin}/${reading.map(encodeURIComponent).join('/')}${search}`,
    path: reading.join('/'),
    word: wordOf(parts[0]),
    name: call?.name,
    named: parts.filter((_, index) => isPlaceholder(call?.parts[index])),
  };
}
