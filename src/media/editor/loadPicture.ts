/** Gets a picture ready to be edited: on the phone, upright, and in a size that follows the fingers. */

import { messageOf } from '@/core/errors/caught';
import { generateId } from '@/core/util/ids';
import { isRemoteUrl } from '@/core/util/url';
import { addressOf } from '@/platform/address';
import { files } from '@/platform/files';
import { pictures } from '@/platform/pictures';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { refreshPresignedUrl } from '@/shared/ui/images/presignedLinks';
import { drawWhole, type PictureFile, validateImageDimensions } from '../geometry/crop';
import { IMAGE_EDITOR_ERRORS, ImageEditorError } from './editorError';

/** Cameras take larger photos than phones can turn and crop. */
const WORKING_SIDE = 4096;
/** Sharp at twice the size in which it first fills a phone. */
const SHOWN_SIDE = 2048;
/** Enlarged again, so few pixels look as if seen through frosted glass. */
const SOFT_SIDE = 40;

export interface PictureSource {
  readonly uri: string;
  /** Under which the server gives a new link when this one has run out. */
  readonly id?: string;
}

export interface LoadedPicture extends PictureFile {
  readonly shownUri: string;
  readonly softUri: string;
  /** Deletes what was made only to be looked at. */
  readonly release: () => void;
}

const newFile = (): string => `${files.temporaryPath}/${generateId()}.jpg`;

async function download({ uri, id }: PictureSource, path: string): Promise<void> {
  let failure = 'Network error';
  let { statusCode } = await files.download({ url: addressOf(uri), path });
  if (statusCode === 403 && id) {
    const { rawImageUrl, url } = await refreshPresignedUrl(id);
    failure = 'Network error after retry';
    ({ statusCode } = await files.download({ url: addressOf(rawImageUrl || url), path }));
  }
  if (statusCode < 200 || statusCode > 299) throw new Error(`${failure}: ${statusCode}`);
}

async function load(source: PictureSource, made: string[]): Promise<Omit<LoadedPicture, 'release'>> {
  const add = (): string => {
    const path = newFile();
    made.push(path);
    return path;
  };
  let { uri } = source;
  if (isRemoteUrl(uri)) {
    const path = add();
    await download(source, path);
    uri = `file://${path}`;
  }
  let size = await pictures.readSize(uri);
  if (Math.max(size.width, size.height) > WORKING_SIDE) {
    const path = add();
    const whole = drawWhole({ uri, ...size }, WORKING_SIDE);
    await pictures.draw({ ...whole, path, format: 'jpeg', quality: 0.95 });
    uri = `file://${path}`;
    size = await pictures.readSize(uri);
  }
  const fitness = validateImageDimensions(size.width, size.height);
  if (!fitness.isValid) throw new ImageEditorError(fitness.error, fitness.code);
  const picture = { uri, ...size };
  const [shown, soft] = [add(), add()];
  try {
    await pictures.draw({ ...drawWhole(picture, SHOWN_SIDE), path: shown, format: 'jpeg', quality: 0.9 });
    const small = { ...picture, ...(await pictures.readSize(`file://${shown}`)), uri: `file://${shown}` };
    await pictures.draw({ ...drawWhole(small, SOFT_SIDE), path: soft, format: 'jpeg' });
  } catch (cause) {
    throw new ImageEditorError(messageOf(cause), IMAGE_EDITOR_ERRORS.SNAPSHOT_CREATION_FAILED, cause);
  }
  return { ...picture, shownUri: `file://${shown}`, softUri: `file://${soft}` };
}

export async function loadPicture(source: PictureSource): Promise<LoadedPicture> {
  const made: string[] = [];
  const release = () => {
    for (const path of made) void files.delete(path).catch(() => undefined);
  };
  try {
    return { ...(await load(source, made)), release };
  } catch (cause) {
    release();
    if (isRemoteUrl(source.uri) && !NetworkMonitor.isNetworkAvailable()) {
      const message = 'Network unavailable while loading remote image';
      throw new ImageEditorError(message, IMAGE_EDITOR_ERRORS.NETWORK_REQUIRED, cause);
    }
    if (cause instanceof ImageEditorError) throw cause;
    throw new ImageEditorError(messageOf(cause), IMAGE_EDITOR_ERRORS.INVALID_IMAGE_FILE, cause);
  }
}
