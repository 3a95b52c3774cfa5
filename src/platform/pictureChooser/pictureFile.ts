import type { Files } from '../files/types';
import type { Pictures } from '../pictures/types';
import type { ChosenPicture, PictureWishes } from './types';

/** Where a person's media lie as long as nobody has decided to keep them. */
export const newMediaFolder = ({ documentsPath }: Pick<Files, 'documentsPath'>, type: 'images' | 'videos'): string =>
  `${documentsPath}/media/${type}/tmp`;

const VIDEO_ENDINGS: readonly string[] = ['mp4', 'mov'];

/** A path for a new picture, in a folder that is there. */
export async function newPicturePath(files: Files, extension: 'jpg' | 'mp4' | 'mov' = 'jpg'): Promise<string> {
  const folder = newMediaFolder(files, VIDEO_ENDINGS.includes(extension) ? 'videos' : 'images');
  await files.makeFolder(folder);
  return `${folder}/${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 8)}.${extension}`;
}

/** Of a file as it was chosen, by what it is. */
export function endingOf(type: string): 'jpg' | 'mp4' | 'mov' {
  if (type.startsWith('image/')) return 'jpg';
  return type === 'video/quicktime' ? 'mov' : 'mp4';
}

/** A phone runs out of memory over much larger ones. */
export const LONGEST_SIDE = 4096;

/** Makes a picture smaller that is larger than wanted. The large one goes. */
export async function fitPicture(
  picture: ChosenPicture,
  { maxWidth = Number.POSITIVE_INFINITY, maxHeight = Number.POSITIVE_INFINITY }: PictureWishes,
  files: Files,
  pictures: Pictures,
): Promise<ChosenPicture> {
  const { uri, width, height } = picture;
  const scale = Math.min(1, maxWidth / width, maxHeight / height);
  if (scale === 1) return picture;
  const size = { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
  const path = await newPicturePath(files);
  await pictures.draw({ source: uri, path, size, centre: { x: width / 2, y: height / 2 }, scale, format: 'jpeg' });
  await files.delete(uri);
  return { uri: files.toUri(path), ...size };
}
