/**
 * Uploads the person's own picture for a card. Until then the card shows the file on the phone.
 *
 * The upload waits in the queue of deferred operations and may take days. Meanwhile the person can
 * choose another picture, or none: the card is asked again before anything is written to it.
 */
import { AppError, Source } from '@/core/errors/appError';
import { NETWORK, SYSTEM, VALIDATION } from '@/core/errors/codes';
import { picturePartOf } from '@/core/files/filePart';
import { logger } from '@/core/log/logger';
import { getText, getValue, type PlainObject } from '@/core/util/objects';
import { isSameValue } from '@/core/util/sameValue';
import type { Card } from '@/data/records/cards/card';
import { deletePictures } from '@/media/pictureFiles';
import { files } from '@/platform/files';
import { MultipartForm } from '@/platform/http/types';
import type { RemoteService } from '@/remote/service';
import { type EditedCardImage, isLocalImageUri } from '../face/images';
import { preloadCardImages } from '../face/preloading';
import { hydrateCustomImageFromCard } from '../images/storedPhoto';
import type { CardRepositoryService } from '../records/cardRepository';
import { invalid, orCardFailure } from './failures';
import { syncNow } from './syncNow';

const log = logger('CardService');

/** `id`: of the card's present picture, which is then replaced, or a new one. */
export type CardPhoto = Pick<EditedCardImage, 'id' | 'originalUri' | 'cropData'> & { irregularShape?: boolean };

export interface UploadedPhoto {
  imageId: string;
  front: string;
  thumbnail: string;
  raw: string;
  original: string;
  irregularShape: boolean;
}

const serverFailure = (details: PlainObject): AppError =>
  new AppError({ code: NETWORK.REQUEST_SERVER_ERROR, source: Source.BACKEND, details });

const firstText = (...values: unknown[]): string =>
  values.find((value): value is string => typeof value === 'string' && value !== '') ?? '';

function linkOf(version: 'front' | 'thumbnail', created: unknown, uploaded: unknown): string {
  const list = getValue(uploaded, 'versionList') ?? getValue(created, 'versionList');
  const versions: unknown[] = Array.isArray(list) ? list : [];
  const entry = versions.find((each) => getText(each, 'type') === version || getText(each, 'name') === version);
  return firstText(getValue(entry, 'url'), getValue(created, version), getValue(uploaded, version));
}

/** The whole picture's link. Some replies repeat the file's own address, which only this phone knows. */
function fullLinksOf(created: unknown, uploaded: unknown): Pick<UploadedPhoto, 'raw' | 'original'> {
  const remote = (link: string): string => (isLocalImageUri(link) ? '' : link);
  const original = remote(
    firstText(getValue(uploaded, 'original.url'), getValue(created, 'original.url'), getValue(created, 'original')),
  );
  const raw = firstText(
    getValue(uploaded, 'rawImageUrl'),
    getValue(created, 'rawImageUrl'),
    getValue(created, 'raw'),
    getValue(uploaded, 'raw'),
  );
  return { raw: remote(raw) || original, original };
}

async function removeFile({ originalUri }: CardPhoto): Promise<void> {
  if (isLocalImageUri(originalUri)) await deletePictures(originalUri);
}

export class CardPhotos {
  constructor(
    private readonly cardRepository: CardRepositoryService,
    private readonly remoteService: RemoteService,
    private readonly session: AbortSignal,
  ) {}

  async uploadAndUpdate(cardId: string, photo: CardPhoto): Promise<void> {
    const card = await this.cardRepository.findById(cardId);
    // The server takes pictures only for cards that it knows.
    if (card && !card.lastSyncedAt) await syncNow('Card');
    try {
      const uploaded = await this.upload(cardId, photo);
      if (!uploaded.front) throw serverFailure({ cardId, reason: 'missing_front_in_response' });
      await this.store(cardId, photo, uploaded);
    } catch (cause) {
      const isUnknown = cause instanceof AppError && cause.statusCode === 404;
      if (!isUnknown || !(await this.cardRepository.exists(cardId))) throw cause;
      // The card itself is still on its way to the server.
      throw serverFailure({ cardId, reason: 'sync_pending_retry_later', status: 404 });
    }
  }

  upload(cardId: string, photo: CardPhoto): Promise<UploadedPhoto> {
    return orCardFailure({ cardId, imageId: photo.id }, () => this.send(cardId, photo));
  }

  private async send(cardId: string, { id, originalUri, cropData, ...photo }: CardPhoto): Promise<UploadedPhoto> {
    const [missing] = Object.entries({ cardId, originalUri }).filter(([, value]) => !value);
    if (missing) throw invalid(VALIDATION.VALIDATION_REQUIRED, { missingField: missing[0] });
    const isLocal = isLocalImageUri(originalUri);
    if (isLocal && !(await files.exists(originalUri))) {
      const failure = invalid(SYSTEM.SYSTEM_CARD_ERROR, { reason: 'image_file_not_found' });
      // No later attempt will find it.
      throw Object.assign(failure, { retryable: false });
    }
    const image = { cardId, id, ownerId: cardId, transform: cropData };
    const created = await this.remoteService.call('Cards', 'customImageCreate', image);
    const imageId = getText(created, 'id');
    if (!imageId) throw serverFailure({ reason: 'missing_id_in_response' });

    const content = isLocal
      ? {
          image: new MultipartForm([
            ['image', picturePartOf(originalUri)],
            ['options', JSON.stringify({ hasRaw: true })],
          ]),
        }
      : { options: { imageUrl: originalUri, hasRaw: true } };
    const uploaded = await this.remoteService.call('Images', 'customCardUpload', { id: imageId, ...content });
    return {
      imageId,
      front: linkOf('front', created, uploaded),
      thumbnail: linkOf('thumbnail', created, uploaded),
      ...fullLinksOf(created, uploaded),
      irregularShape: photo.irregularShape === true,
    };
  }

  private async store(cardId: string, photo: CardPhoto, { imageId: id, ...uploaded }: UploadedPhoto): Promise<void> {
    const card = await this.cardRepository.findById(cardId);
    if (this.session.aborted) return;
    const reason = reasonToSkip(card, photo, id);
    if (reason) log.info('The uploaded photo is not used', { cardId, reason });
    // The next upload needs the file.
    if (reason === NEWER_CROP) return;
    if (reason) await removeFile(photo);
    else {
      preloadCardImages([uploaded.front, uploaded.thumbnail], 'high');
      const { cropData: transform } = photo;
      const size = { width: Math.round(transform.size.width), height: Math.round(transform.size.height) };
      await this.cardRepository.update(cardId, {
        image: { id, ...uploaded, ...size, transform },
        useCustomImage: true,
      });
      await syncNow('Card');
      await removeFile(photo);
    }
  }
}

const NEWER_CROP = 'newer crop';

/** What the person did while the photo was on its way. */
function reasonToSkip(card: Card | null, { originalUri, cropData }: CardPhoto, imageId: string): string | undefined {
  if (!card) return 'card deleted';
  if (card.useCustomImage === false) return 'custom image turned off';
  const { id, raw } = card.image ?? {};
  if (raw && raw !== originalUri && id !== imageId) return 'newer image';
  const crop = hydrateCustomImageFromCard(card)?.result.cropData;
  return raw === originalUri && crop?.size.width && !isSameValue(crop, cropData) ? NEWER_CROP : undefined;
}
