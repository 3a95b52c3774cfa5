import { hideAsync } from 'expo-splash-screen';
import type { LaunchSplash } from './types';

/** Fails only when there is no picture any more, which is what the caller wants. */
const ignore = () => undefined;

export const launchSplash: LaunchSplash = {
  hide: () => void hideAsync().catch(ignore),
};
