/** Photos for whoever asks by an action: always newly drawn, since a photo's own file can name where it was taken. */

import { logger } from '@/core/log/logger';
import { files } from '@/platform/files';
import { gallery } from '@/platform/gallery';
import { pictureChooser } from '@/platform/pictureChooser';
import { LONGEST_SIDE, newPicturePath } from '@/platform/pictureChooser/pictureFile';
import type { ChosenPicture, ChosenVideo, PictureWishes } from '@/platform/pictureChooser/types';
import { pictures } from '@/platform/pictures';
import { isImageFile } from '@/remote/transfer/fileTypes';
import { drawWhole } from '../geometry/crop';
import { requireCamera, takePhoto } from '../imageEditor';
import { deletePictures } from '../pictureFiles';

const log = logger('MediaActionCommand');

export interface PhotoWishes extends PictureWishes {
  readonly includeBase64?: boolean;
  /** Photos otherwise. Out of the library both may come. */
  readonly mediaType?: 'video' | 'mixed';
  /** Also puts what was taken into the phone's gallery. */
  readonly saveToPhotos?: boolean;
}

const BEST = 0.9;

async function toAsset(source: string, wishes: PhotoWishes) {
  const { maxWidth = LONGEST_SIDE, maxHeight = LONGEST_SIDE, includeBase64 } = wishes;
  const quality = Math.round(Math.min(1, Math.max(0, wishes.quality ?? BEST)) * 10) / 10;
  const path = await newPicturePath(files);
  try {
    const { width, height } = await pictures.readSize(source);
    const scale = Math.min(1, maxWidth / width, maxHeight / height);
    const picture = { uri: source, width, height };
    const drawing = drawWhole(picture, Math.max(1, Math.max(width, height) * scale));
    await pictures.draw({ ...drawing, path, format: 'jpeg', quality });
    return {
      uri: `file://${path}`,
      ...drawing.size,
      fileSize: await files.size(path),
      type: 'image/jpeg',
      fileName: path.slice(path.lastIndexOf('/') + 1),
      ...(includeBase64 && { base64: await files.read(path, 'base64') }),
    };
  } finally {
    await deletePictures(source);
  }
}

/** As it was chosen: nobody can draw a video anew. */
async function keepVideo({ uri, width, height, type }: ChosenVideo): Promise<PhotoAsset> {
  const fileName = uri.slice(uri.lastIndexOf('/') + 1);
  return { uri, width, height, fileSize: await files.size(uri), type, fileName };
}

type PhotoAsset = Awaited<ReturnType<typeof toAsset>>;

async function film(): Promise<PhotoAsset | null> {
  await requireCamera();
  const [video] = await pictureChooser.chooseVideos('camera', 1);
  return video ? keepVideo(video) : null;
}

async function photograph(wishes: PhotoWishes): Promise<PhotoAsset | null> {
  const taken = await takePhoto({ side: wishes.camera });
  if (!taken) return null;
  taken.hide();
  return toAsset(taken.photo.uri, wishes);
}

export async function takeOnePhoto(wishes: PhotoWishes): Promise<(PhotoAsset & { readonly timestamp: string }) | null> {
  const taken = await (wishes.mediaType === 'video' ? film() : photograph(wishes));
  if (!taken) return null;
  // The page has its picture, whether the gallery takes another one or not.
  if (wishes.saveToPhotos) await gallery.save(taken.uri).catch((cause) => log.warn('Not in the gallery', {}, cause));
  return { ...taken, timestamp: new Date().toISOString() };
}

export async function choosePhotos(limit: number, wishes: PhotoWishes): Promise<readonly PhotoAsset[]> {
  const { mediaType } = wishes;
  const most = Math.max(1, limit);
  const chosen: ReadonlyArray<ChosenPicture & Partial<ChosenVideo>> = mediaType
    ? await pictureChooser.chooseVideos('library', most, mediaType === 'mixed')
    : await pictureChooser.chooseSeveral(most);
  const assets: PhotoAsset[] = [];
  // One after the other: each takes much memory.
  for (const { type = 'image/jpeg', ...file } of chosen) {
    assets.push(await (isImageFile(type) ? toAsset(file.uri, wishes) : keepVideo({ ...file, type })));
  }
  return assets;
}
