import { Appearance } from 'react-native';
import type { ReadColorScheme } from './types';

export const readColorScheme: ReadColorScheme = () => {
  const scheme = Appearance.getColorScheme();
  return scheme === 'light' || scheme === 'dark' ? scheme : null;
};
