import { webViewData } from '../nativeModules';
import type { WebData } from './types';

export const webData: WebData = {
  setCookie: async (url, cookie) => webViewData?.setCookie(url, cookie),
  clear: async () => webViewData?.clear(),
  userAgent: async () => (await webViewData?.userAgent().catch(() => '')) ?? '',
};
