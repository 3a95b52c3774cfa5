import { getStringAsync, setStringAsync } from 'expo-clipboard';
import type { Clipboard } from './types';

export const clipboard: Clipboard = {
  write: async (text) => void (await setStringAsync(text)),
  read: () => getStringAsync().catch(() => ''),
};
