import { Asset, requestPermissionsAsync } from 'expo-media-library';
import { Platform } from 'react-native';
import type { Gallery } from './types';

/** From Android 11 on an app may always add what it has made itself. */
const isFree = Platform.OS === 'android' && Number(Platform.Version) >= 30;

export const gallery: Gallery = {
  async save(uri) {
    const isAllowed = isFree || (await requestPermissionsAsync(true)).granted;
    if (isAllowed) await Asset.create(uri);
    return isAllowed;
  },
};
