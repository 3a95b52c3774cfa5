import { useEffect } from 'react';
import { Dimensions } from 'react-native';
import { type Rect, useSafeAreaFrame } from 'react-native-safe-area-context';
import type { GetWindowSize, UseWindowSize } from './types';

let latest: Rect | undefined;

/**
 * Asked of the view that the app is drawn in: until the first layout, React Native's own answer leaves out the bars of
 * Android 14 and older, though the app draws behind them.
 */
export const useWindowSize: UseWindowSize = () => {
  const frame = useSafeAreaFrame();
  useEffect(() => {
    latest = frame;
  }, [frame]);
  return frame;
};

export const getWindowSize: GetWindowSize = () => latest ?? Dimensions.get('window');
