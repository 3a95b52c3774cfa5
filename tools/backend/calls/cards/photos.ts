/**
 * The persons' own photos as card faces. The photo is kept whole; the face is cut out of it as
 * the app's editor says, anew whenever it is fetched.
 */
import type { PlainObject } from '@/core/util/objects';
import type { Call, Handlers, Peer, UploadedFile } from '../../call';
import { ApiFailure } from '../../http/failure';
import { WORLD_ORIGIN } from '../../http/origin';
import type { Row } from '../../records';
import { ownCard } from './ownCards';

const PICTURES = /^image\/(jpeg|png|webp|heic|gif)$/;
const LINK_SECONDS = 7 * 86_400;
const MOST_BYTES = 15 * 1024 * 1024;

function ownPhoto(call: Call, peer: Peer, id: string): Row {
  const stored = peer.records.find('photo', id);
  if (stored?.owner !== call.requirePerson().personId || stored.row.deletedAt)
    throw new ApiFailure(404, 'request_not_found');
  return stored.row;
}

function linksOf({ id }: Row, peer: Peer): PlainObject {
  const link = (version: string) => {
    const path = `/photos/${id}/${version}`;
    // The name by which the app knows a link that lapses.
    return `${WORLD_ORIGIN}${path}?X-Amz-Signature=${peer.links.issue(path, LINK_SECONDS)}`;
  };
  const [front, thumbnail, original] = [link('front'), link('thumbnail'), link('original')];
  return {
    id,
    versionList: [
      { type: 'front', url: front },
      { type: 'thumbnail', url: thumbnail },
      { type: 'original', url: original },
    ],
    rawImageUrl: original,
    original: { url: original },
  };
}

function contentOf({ type, content }: UploadedFile): PlainObject {
  if (!PICTURES.test(type)) throw new ApiFailure(422, 'image_invalid_file');
  if (content.length > MOST_BYTES) throw new ApiFailure(413, 'image_file_too_large');
  return { type, content: content.toString('base64') };
}

/** A photo that is edited again is named by the link that we gave for it; no other address is fetched from. */
function contentBehind(call: Call, peer: Peer): PlainObject {
  const { origin, pathname } = new URL(String(call.record('options').imageUrl), WORLD_ORIGIN);
  const id = origin === WORLD_ORIGIN ? /^\/photos\/([^/]+)\//.exec(pathname)?.[1] : undefined;
  if (!id) throw new ApiFailure(422, 'image_invalid_file');
  const { type, content } = ownPhoto(call, peer, id);
  return { type, content };
}

export const photoCalls: Handlers = {
  'Cards.customImageCreate': (call, peer) => {
    const card = ownCard(call, peer, call.requiredText('cardId'));
    if (card.deletedAt) throw new ApiFailure(404, 'card_not_found');
    const id = call.requiredText('id');
    const { personId } = call.requirePerson();
    if ((peer.records.find('photo', id)?.owner ?? personId) !== personId)
      throw new ApiFailure(404, 'request_not_found');
    const transform = call.record('transform');
    peer.records.put({ id, _model: 'photo', cardId: card.id, transform, deletedAt: null }, personId);
    return { id };
  },

  'Images.customCardUpload': (call, peer) => {
    const { id, _model } = ownPhoto(call, peer, call.requiredText('id'));
    const [file] = call.files;
    const content = file ? contentOf(file) : contentBehind(call, peer);
    return linksOf(peer.records.put({ id, _model, ...content }, call.requirePerson().personId), peer);
  },

  'Images.customCardDownload': (call, peer) => {
    const photo = ownPhoto(call, peer, call.requiredText('id'));
    if (!photo.content) throw new ApiFailure(404, 'request_not_found');
    return linksOf(photo, peer);
  },
};
