/** Photos for whoever asks by an action: always newly drawn, since a photo's own file can name where it was taken. */
import { files } from '@/platform/files';
import { pictureChooser } from '@/platform/pictureChooser';
import { LONGEST_SIDE, newPicturePath } from '@/platform/pictureChooser/pictureFile';
import type { PictureWishes } from '@/platform/pictureChooser/types';
import { pictures } from '@/platform/pictures';
import { deletePictures } from '../editor/savePicture';
import { drawWhole } from '../geometry/crop';
import { takePhoto } from '../imageEditor';

export interface PhotoWishes extends PictureWishes {
  readonly includeBase64?: boolean;
}

const BEST = 0.9;

async function toAsset(source: string, wishes: PhotoWishes) {
  const { maxWidth = LONGEST_SIDE, maxHeight = LONGEST_SIDE, includeBase64 } = wishes;
  const quality = Math.round(Math.min(1, Math.max(0, wishes.quality ?? BEST)) * 10) / 10;
  const path = await newPicturePath(files);
  try {
    const { width, height } = await pictures.readSize(source);
    const scale = Math.min(1, maxWidth / width, maxHeight / height);
    const picture = { uri: source, quarters: 0, width, height };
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

export type PhotoAsset = Awaited<ReturnType<typeof toAsset>>;

export async function takeOnePhoto(wishes: PhotoWishes): Promise<PhotoAsset | null> {
  const taken = await takePhoto({ side: wishes.camera });
  if (!taken) return null;
  taken.hide();
  return toAsset(taken.photo.uri, wishes);
}

export async function choosePhotos(limit: number, wishes: PhotoWishes): Promise<readonly PhotoAsset[]> {
  const chosen = await pictureChooser.chooseSeveral(Math.max(1, limit));
  const assets: PhotoAsset[] = [];
  // One after the other: each takes much memory.
  for (const { uri } of chosen) assets.push(await toAsset(uri, wishes));
  return assets;
}
