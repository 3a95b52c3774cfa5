import { getBrightnessAsync, restoreSystemBrightnessAsync, setBrightnessAsync } from 'expo-brightness';
import { Platform } from 'react-native';
import { appState } from '../appState';
import { openKeyValueStore } from '../keyValue';
import { RaisedScreen } from './raisedScreen';
import type { ScreenBrightness } from './types';

const BEFORE = 'before';
const store = openKeyValueStore('brightness');

export const screenBrightness: ScreenBrightness = new RaisedScreen(
  {
    read: getBrightnessAsync,
    write: setBrightnessAsync,
    // Android only covers the system's brightness in this app's window; an iPhone has changed it.
    release: Platform.OS === 'android' ? restoreSystemBrightnessAsync : undefined,
  },
  {
    get: () => store.getNumber(BEFORE),
    set: (level) => store.set(BEFORE, level),
    forget: () => store.delete(BEFORE),
  },
  appState,
);
