/**
 * Pictures that change under their link, such as the photo of a person.
 *
 * The phone's image library keeps a picture for good under its link and knows no other way. So
 * the link gets a fragment, which no server ever sees, and another one when the server has another
 * picture. It is asked for a single byte, and only once the time is over for which it vouched.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { KeyValueStore } from '../keyValue/types';
import { Listeners } from '../listeners';
import type { ImageRequest } from './types';

/** What a server says of a link; names of headers in lower case. */
export interface LinkAnswer {
  readonly status: number;
  readonly headers: Readonly<Record<string, string>>;
}

type Headers = ImageRequest['headers'];
/** Nothing when no answer comes. */
export type AskLink = (url: string, headers?: Headers) => Promise<LinkAnswer | undefined>;

interface Version {
  /** The fragment: when this picture was first met. */
  readonly mark: string;
  /** What the server tells it by; nothing before it was asked. */
  readonly tag?: string;
  readonly goodUntil: number;
}

/** A server that allows no time at all is still not asked for each row of a list. */
const LEAST_MS = 60_000;
/** For a server that says nothing about time. */
const USUAL_MS = 3_600_000;
const MOST_KEPT = 1000;

function goodFor(headers: LinkAnswer['headers']): number {
  const rule = headers['cache-control'] ?? '';
  if (/no-cache|no-store/i.test(rule)) return LEAST_MS;
  const seconds = /max-age=(\d+)/i.exec(rule)?.[1];
  return seconds === undefined ? USUAL_MS : Math.max(LEAST_MS, Number(seconds) * 1000);
}

function read(text: string | undefined): Version | undefined {
  const [mark, goodUntil, ...tag] = text?.split(' ') ?? [];
  return mark ? { mark, goodUntil: Number(goodUntil) || 0, tag: tag.join(' ') || undefined } : undefined;
}

export function createVersions(ask: AskLink, store: KeyValueStore) {
  const known = new Map<string, Version>();
  const asking = new Map<string, Promise<void>>();
  const changes = new Listeners<void>();
  // Links of people's pictures stay unreadable in the store, which outlives their sign-in.
  const keyOf = (url: string) => bytesToHex(sha256(utf8ToBytes(url))).slice(0, 24);
  const newMark = () => Date.now().toString(36);

  const versionOf = (url: string): Version => {
    const version = known.get(url) ?? read(store.getString(keyOf(url))) ?? { mark: newMark(), goodUntil: 0 };
    known.set(url, version);
    return version;
  };

  const keep = (url: string, version: Version) => {
    known.set(url, version);
    if (store.getAllKeys().length >= MOST_KEPT) store.clearAll();
    try {
      store.set(keyOf(url), [version.mark, version.goodUntil, version.tag ?? ''].join(' '));
    } catch {
      // Without room for it the next start asks again.
    }
  };

  const meetServer = async (url: string, headers?: Headers) => {
    const before = versionOf(url);
    const answer = await ask(url, headers);
    if (!answer || answer.status >= 400) return;
    const tag = answer.headers.etag ?? answer.headers['last-modified'] ?? answer.headers['content-range'];
    // The first answer belongs to the picture that is being loaded at this moment.
    const isSame = before.goodUntil === 0 || (tag !== undefined && tag === before.tag);
    keep(url, { mark: isSame ? before.mark : newMark(), tag, goodUntil: Date.now() + goodFor(answer.headers) });
    if (!isSame) changes.tell();
  };

  return {
    linkOf: (url: string): string => `${url}#${versionOf(url).mark}`,

    async refresh(url: string, headers?: Headers): Promise<void> {
      if (Date.now() < versionOf(url).goodUntil) return;
      const running = asking.get(url) ?? meetServer(url, headers).finally(() => asking.delete(url));
      asking.set(url, running);
      await running;
    },

    watch: (listener: () => void): (() => void) => changes.add(listener),
  };
}
