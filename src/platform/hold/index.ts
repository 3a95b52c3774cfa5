import { Accelerometer } from 'expo-sensors';
import { Platform } from 'react-native';
import { holdOf } from './readings';
import type { Hold, WatchHold } from './types';

const EVERY_MS = 200;
/** An iPhone reads the pull downwards, Android the push upwards. */
const UPWARDS = Platform.OS === 'ios' ? -1 : 1;

export const watchHold: WatchHold = (listener) => {
  let last: Hold | null = null;
  Accelerometer.setUpdateInterval(EVERY_MS);
  const subscription = Accelerometer.addListener(({ x, y, z }) => {
    const hold = holdOf({ x: x * UPWARDS, y: y * UPWARDS, z: z * UPWARDS });
    if (!hold || hold === last) return;
    last = hold;
    listener(hold);
  });
  return () => subscription.remove();
};
