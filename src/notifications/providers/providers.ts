/** Which ways to notify this build has. */
import { IS_IOS } from '@/core/device/deviceFacts';
import { getPlatformPushProvider } from '@/settings/installation/pushTokens';
import type { NotificationProviderId } from '../incoming/notificationRecord';
import { NotifeeProvider } from './notifeeProvider';
import type { BaseNotificationProvider } from './provider';
import { APNsProvider, FCMProvider, JPushProvider, ONLY_ON_IPHONES } from './pushProviders';

export const getAvailableProviders = (): NotificationProviderId[] => ['notifee', getPlatformPushProvider()];

const PROVIDERS = new Map<string, () => BaseNotificationProvider>([
  ['notifee', () => new NotifeeProvider()],
  ['fcm', () => new FCMProvider()],
  ['jpush', () => new JPushProvider()],
  ['apns', () => new APNsProvider()],
]);

/** Whoever asks for it initialises it. */
export async function createProvider(id: string): Promise<BaseNotificationProvider> {
  if (id === 'apns' && !IS_IOS) throw new Error(ONLY_ON_IPHONES);
  const make = PROVIDERS.get(id);
  if (!make) throw new Error(`Unsupported notification provider: ${id}`);
  return make();
}
