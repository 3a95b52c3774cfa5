/**
 * Draws what lies in the frame, and the whole picture beside it, so that it can be cut out anew. Both are new
 * files: a photo's own can name the place where it was taken.
 */
import { PixelRatio } from 'react-native';
import { files } from '@/platform/files';
import { pictures } from '@/platform/pictures';
import {
  type CropData,
  cropOfScene,
  densityOf,
  drawScene,
  drawWhole,
  type PictureFile,
  readRatio,
} from '../geometry/crop';
import type { Scene } from '../geometry/scene';
import { getUserImageManager } from '../storage/userImages';
import { MediaSource } from '../storage/vocabulary';
import { IMAGE_EDITOR_ERRORS, ImageEditorError } from './editorError';

const LONGEST_ON_SERVER = 2500;
const SAME_SHAPE = 0.005;

export interface SavedPicture {
  readonly id: string;
  readonly uri: string;
  readonly originalUri: string;
  readonly cropData: CropData;
  /** It has the shape that was asked for. */
  readonly isRegularCard: boolean;
  readonly filename: string;
  readonly isLandscape: boolean;
  /** Of what was cut out, in pixels. */
  readonly dimensions: { readonly width: number; readonly height: number };
}

export async function savePicture(scene: Scene, picture: PictureFile, aspectRatio: string): Promise<SavedPicture> {
  const images = await getUserImageManager();
  const { quality, maxDimension } = images.getQualityConfig();
  const cut = drawScene(scene, picture, densityOf(scene, PixelRatio.get(), maxDimension));
  const whole = drawWhole(picture, LONGEST_ON_SERVER);
  const [cutFile, wholeFile] = [images.newFile('webp'), images.newFile('jpg')];
  const facts = { source: MediaSource.EDITOR, compressionApplied: true, isOfRecord: true };
  const { width: fullWidth, height: fullHeight } = picture;
  try {
    await pictures.draw({ ...cut, path: cutFile.path, format: 'webp', quality });
    await pictures.draw({ ...whole, path: wholeFile.path, format: 'jpeg', quality });
    await images.take(cutFile, { ...facts, originalSize: { width: fullWidth, height: fullHeight } });
    await images.take(wholeFile, facts);
    // The card or the person is to name them where they will stay.
    const { id, uri, filename } = await images.moveToCache(cutFile.id);
    const { uri: originalUri } = await images.moveToCache(wholeFile.id);
    const { width, height } = cut.size;
    return {
      id,
      uri,
      originalUri,
      filename,
      cropData: cropOfScene(scene, picture, whole.size),
      isRegularCard: Math.abs(width / height - readRatio(aspectRatio)) < SAME_SHAPE,
      isLandscape: width > height,
      dimensions: { width, height },
    };
  } catch (cause) {
    for (const { id, path } of [cutFile, wholeFile]) {
      await images.deleteItem(id);
      await files.delete(path).catch(() => undefined);
    }
    throw new ImageEditorError('Failed to process image for saving', IMAGE_EDITOR_ERRORS.SAVE_OPERATION_FAILED, cause);
  }
}
