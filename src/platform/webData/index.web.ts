import { clearPlayed, keepCookie } from './played';
import type { WebData } from './types';

export const webData: WebData = {
  setCookie: async (url, cookie) => keepCookie(url, cookie),
  clear: async () => clearPlayed(),
  userAgent: async () => globalThis.navigator?.userAgent ?? '',
};
