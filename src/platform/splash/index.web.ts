import type { LaunchSplash } from './types';

/** A page has no launch picture: the app's own splash is the first thing drawn. */
export const launchSplash: LaunchSplash = {
  hide: () => undefined,
};
