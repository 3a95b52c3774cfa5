import { openBrowserAsync, WebBrowserPresentationStyle } from 'expo-web-browser';
import { Linking, Platform } from 'react-native';
import { phoneSearch } from '../nativeModules';
import { openWith } from './intents';
import type { ExplainSettingsBy, Links } from './types';

/** An iPhone takes a text message that is written already, and several people for it, only in words of its own. */
const inOwnWords = (link: string): string =>
  Platform.OS === 'ios' ? link.replace(/^sms:(?!\/)([^?]*)\??/i, 'sms://open?addresses=$1&') : link;

export const links: Links = {
  canOpen: (url) => Linking.canOpenURL(url),
  open: (url) => openWith((link) => Linking.openURL(inOwnWords(link)), url),
  openTab: async (url) => {
    const { PAGE_SHEET: presentationStyle } = WebBrowserPresentationStyle;
    await openBrowserAsync(url, { presentationStyle, enableBarCollapsing: true });
  },
  openAppSettings: () => Linking.openSettings(),
  hasSystemSettings: true,
  sendIntent: (action) => Linking.sendIntent(action),
  initialUrl: async () => (await Linking.getInitialURL()) ?? (await phoneSearch?.getInitialURL()) ?? null,
  // The module "launch-intent" keeps Android from starting the app by the same link again.
  forgetInitialUrl: () => void phoneSearch?.consumePendingURL(),
  watch: (listener) => {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
};

export const explainSettingsBy: ExplainSettingsBy = () => undefined;
