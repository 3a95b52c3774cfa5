import { type ImagePickerOptions, launchCameraAsync, launchImageLibraryAsync } from 'expo-image-picker';
import { files } from '../files';
import { newPicturePath } from './pictureFile';
import type { PictureChooser } from './types';

/** Below full quality the library writes a JPEG, whatever the phone takes its photos in. */
const OPTIONS: ImagePickerOptions = { mediaTypes: ['images'], quality: 0.9 };

export const pictureChooser: PictureChooser = {
  async choose(origin) {
    const launch = origin === 'camera' ? launchCameraAsync : launchImageLibraryAsync;
    const { assets } = await launch(OPTIONS);
    const [picture] = assets ?? [];
    if (!picture) return null;
    // The system clears the folder that the library writes to whenever it needs room.
    const path = await newPicturePath(files);
    await files.copy(picture.uri, path);
    return { uri: files.toUri(path), width: picture.width, height: picture.height };
  },
};
