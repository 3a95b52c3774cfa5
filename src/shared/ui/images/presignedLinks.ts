/**
 * Fresh links for a person's own card picture. The storage signs its links for a limited time;
 * after that it answers 403 and the server has to sign again.
 *
 * Whoever holds such a link sees the picture, so no link is ever logged. Several faces of one card
 * fail at about the same time: they share one call.
 */
import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getText, getValue, isObject, objectsIn } from '@/core/util/objects';
import { clock } from '@/platform/clock';
import { call } from '@/remote/service';

export interface PresignedLinks {
  readonly url: string;
  readonly rawImageUrl: string;
  readonly front?: string;
  readonly thumbnail?: string;
  /** Each stored version of the picture. */
  readonly versionList: ReadonlyArray<{ readonly type: string; readonly url: string }>;
}

const log = logger('S3');
/** A face that fails a little later has the same old link: the answer of a moment ago is good for it, too. */
const SHARED_FOR_MS = 60_000;

const latest = new Map<string, { readonly links: Promise<PresignedLinks>; readonly askedAt: number }>();

const isPresigned = (link: string | undefined): link is string => /X-Amz-Signature|Signature=/.test(link ?? '');

function readVersions(reply: unknown): PresignedLinks['versionList'] {
  return objectsIn(getValue(reply, 'versionList')).flatMap((entry) => {
    const [type, url] = [getText(entry, 'type'), getText(entry, 'url')];
    return type && url ? { type, url } : [];
  });
}

function readLinks(reply: unknown, imageId: string): PresignedLinks {
  const fail = (reason: string) => new Error(`Failed to refresh presigned URL for image ${imageId}: ${reason}`);
  if (!reply) throw fail('Empty response');
  const field = (path: string) => getText(reply, path) || undefined;
  const versions = readVersions(reply);
  const versionsOf = (...types: readonly string[]) =>
    versions.flatMap(({ type, url }) => (types.includes(type) ? url : []));

  const base = field('original.url') ?? field('original') ?? field('url') ?? field('front') ?? field('rawImageUrl');
  if (!base) {
    const fields = isObject(reply) ? Object.keys(reply) : [];
    log.error('Presigned URL refresh failed. Invalid response structure', { imageId, fields });
    throw fail('No URL found in response');
  }
  const url = versionsOf('original').find(isPresigned) ?? base;
  const raw = [...versionsOf('raw'), field('rawImageUrl')].filter((link) => link !== undefined);
  const front = field('front');
  const usual = [
    { type: 'front', url: front ?? url },
    { type: 'thumbnail', url: field('thumbnail') ?? front ?? url },
  ];
  return {
    url,
    rawImageUrl: raw.find(isPresigned) ?? raw[0] ?? url,
    front: versionsOf('front', 'standard')[0] ?? front,
    thumbnail: versionsOf('thumbnail', 'preview')[0] ?? field('thumbnail'),
    versionList: versions.length > 0 ? versions : usual,
  };
}

async function askServer(imageId: string): Promise<PresignedLinks> {
  const links = readLinks(await call('Images', 'customCardDownload', { id: imageId }), imageId);
  const { url, front = url, thumbnail, rawImageUrl } = links;
  const urls = { front, raw: rawImageUrl, original: url, thumbnail };
  emitSystemEvent(Events.CARD_IMAGE_URL_REFRESHED, { imageId, urls }, EventSource.API, 'CachedImage');
  return links;
}

/** Also has the links stored on the card, so that the next screen needs no refresh. */
export function refreshPresignedUrl(imageId: string): Promise<PresignedLinks> {
  const known = latest.get(imageId);
  if (known && clock.monotonic() - known.askedAt < SHARED_FOR_MS) return known.links;
  const links = askServer(imageId);
  latest.set(imageId, { links, askedAt: clock.monotonic() });
  links.catch(() => latest.delete(imageId));
  return links;
}
