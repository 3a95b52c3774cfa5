import { inBrowser } from '../host';
import type { ReadColorScheme } from './types';

export const readColorScheme: ReadColorScheme = () => {
  if (!inBrowser) return null;
  return matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
};
