/** Which ways to notify this build has. */
import { getPlatformPushProvider } from '@/settings/installation/pushTokens';
import type { NotificationProviderId } from '../notificationRecord';
import { NotifeeProvider } from './notifeeProvider';
import type { BaseNotificationProvider } from './provider';
import { FCMProvider, JPushProvider } from './pushProviders';

export const getAvailableProviders = (): NotificationProviderId[] => ['notifee', getPlatformPushProvider()];

const PROVIDERS = new Map<string, () => BaseNotificationProvider>([
  ['notifee', () => new NotifeeProvider()],
  ['fcm', () => new FCMProvider()],
  ['jpush', () => new JPushProvider()],
]);

/** Whoever asks for it initialises it. */
export async function createProvider(id: string): Promise<BaseNotificationProvider> {
  if (id === 'apns') throw new Error('APNs provider can only be used on iOS');
  const make = PROVIDERS.get(id);
  if (!make) throw new Error(`Unsupported notification provider: ${id}`);
  return make();
}
