import {
  CameraType,
  getPendingResultAsync,
  type ImagePickerAsset,
  type ImagePickerOptions,
  launchCameraAsync,
  launchImageLibraryAsync,
  UIImagePickerPreferredAssetRepresentationMode,
} from 'expo-image-picker';
import { files } from '../files';
import { pictures } from '../pictures';
import { endingOf, fitPicture, newPicturePath } from './pictureFile';
import type { ChosenPicture, ChosenVideo, PictureChooser, PictureWishes } from './types';

/** Below full quality the library writes a JPEG, whatever the phone takes its photos in. */
const BEST = 0.9;

/** An iPhone would hand on photos and videos in kinds that few others can show. */
const SHOWN_ANYWHERE = {
  preferredAssetRepresentationMode: UIImagePickerPreferredAssetRepresentationMode.Compatible,
};

const optionsFor = ({ quality = BEST, camera }: PictureWishes): ImagePickerOptions => ({
  ...SHOWN_ANYWHERE,
  mediaTypes: ['images'],
  quality: Math.min(BEST, quality),
  ...(camera && { cameraType: camera === 'front' ? CameraType.front : CameraType.back }),
});

/** The system clears the folder that the library writes to whenever it needs room. */
async function keep({ uri, width, height }: ImagePickerAsset, wishes: PictureWishes): Promise<ChosenPicture> {
  const path = await newPicturePath(files);
  await files.copy(uri, path);
  return fitPicture({ uri: files.toUri(path), width, height }, wishes, files, pictures);
}

async function keepVideo({ uri, width, height, type: kind, mimeType }: ImagePickerAsset): Promise<ChosenVideo> {
  const type = mimeType ?? (kind === 'image' ? 'image/jpeg' : 'video/mp4');
  const path = await newPicturePath(files, endingOf(type));
  await files.copy(uri, path);
  return { uri: files.toUri(path), width, height, type };
}

/** Android may end the app while the person chooses. Whoever then asks again has already chosen. */
async function readLeftOver(): Promise<ImagePickerAsset | undefined> {
  const result = await getPendingResultAsync().catch(() => null);
  return result && 'assets' in result ? result.assets?.[0] : undefined;
}

export const pictureChooser: PictureChooser = {
  async choose(origin, wishes = {}) {
    const leftOver = await readLeftOver();
    if (leftOver) return keep(leftOver, wishes);
    const launch = origin === 'camera' ? launchCameraAsync : launchImageLibraryAsync;
    const [picture] = (await launch(optionsFor(wishes))).assets ?? [];
    return picture ? keep(picture, wishes) : null;
  },
  async chooseSeveral(selectionLimit, wishes = {}) {
    const options = { ...optionsFor(wishes), allowsMultipleSelection: true, selectionLimit };
    const { assets } = await launchImageLibraryAsync(options);
    return Promise.all((assets ?? []).slice(0, selectionLimit).map((asset) => keep(asset, wishes)));
  },
  async chooseVideos(origin, selectionLimit, withPictures = false) {
    const mediaTypes: ImagePickerOptions['mediaTypes'] = withPictures ? ['images', 'videos'] : ['videos'];
    const options: ImagePickerOptions = { ...SHOWN_ANYWHERE, mediaTypes, quality: BEST };
    const { assets } =
      origin === 'camera'
        ? await launchCameraAsync(options)
        : await launchImageLibraryAsync({ ...options, allowsMultipleSelection: selectionLimit > 1, selectionLimit });
    return Promise.all((assets ?? []).slice(0, selectionLimit).map(keepVideo));
  },
};
