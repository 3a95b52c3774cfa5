import { getBrightnessAsync, restoreSystemBrightnessAsync, setBrightnessAsync } from 'expo-brightness';
import { Platform } from 'react-native';
import { appState } from '../appState';
import { openKeyValueStore } from '../keyValue';
import { RaisedScreen } from './raisedScreen';
import type { ScreenBrightness } from './types';

const BEFORE = 'before';
const USUAL = 0.5;
const store = openKeyValueStore('brightness');

export const screenBrightness: ScreenBrightness = new RaisedScreen(
  {
    // Fails on a phone that sets its brightness itself and whose owner never has.
    read: () => getBrightnessAsync().catch(() => USUAL),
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
