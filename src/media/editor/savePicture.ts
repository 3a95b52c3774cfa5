/**
 * Draws what lies in the frame, and the whole picture beside it, so that it can be cut out anew. Both are new
 * files: a photo's own can name the place where it was taken.
 */
import { PixelRatio } from 'react-native';
import { PerformanceType } from '@/core/device/performance';
import { generateId } from '@/core/util/ids';
import { type RootState, store } from '@/data/store/store';
import { files } from '@/platform/files';
import { newPicturePath } from '@/platform/pictureChooser/pictureFile';
import { pictures } from '@/platform/pictures';
import {
  type CropData,
  cropOfScene,
  densityOf,
  drawScene,
  drawWhole,
  readRatio,
  type TurnedPicture,
} from '../geometry/crop';
import type { Scene } from '../geometry/scene';

const LONGEST_ON_SERVER = 2500;
const QUALITY: Readonly<Record<PerformanceType, { readonly quality: number; readonly longest: number }>> = {
  [PerformanceType.HIGH]: { quality: 0.75, longest: 2500 },
  [PerformanceType.MID]: { quality: 0.7, longest: 2000 },
  [PerformanceType.LOW]: { quality: 0.75, longest: 1500 },
};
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

export async function savePicture(scene: Scene, picture: TurnedPicture, aspectRatio: string): Promise<SavedPicture> {
  const { quality, longest } = QUALITY[(store.getState() as RootState).device.performanceLevel];
  const cut = drawScene(scene, picture, densityOf(scene, PixelRatio.get(), longest));
  const whole = drawWhole(picture, LONGEST_ON_SERVER);
  const [path, wholePath] = [await newPicturePath(files, 'webp'), await newPicturePath(files)];
  try {
    await pictures.draw({ ...cut, path, format: 'webp', quality });
    await pictures.draw({ ...whole, path: wholePath, format: 'jpeg', quality });
  } catch (cause) {
    await deletePictures(`file://${path}`, `file://${wholePath}`);
    throw cause;
  }
  const { width, height } = cut.size;
  return {
    id: generateId(),
    uri: `file://${path}`,
    originalUri: `file://${wholePath}`,
    cropData: cropOfScene(scene, picture, whole.size),
    isRegularCard: Math.abs(width / height - readRatio(aspectRatio)) < SAME_SHAPE,
    filename: path.split('/').at(-1) ?? '',
    isLandscape: width > height,
    dimensions: { width, height },
  };
}

export async function deletePictures(...uris: readonly string[]): Promise<void> {
  await Promise.allSettled(uris.map((uri) => files.delete(uri)));
}
