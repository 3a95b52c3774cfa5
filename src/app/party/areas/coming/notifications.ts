import { localNotifications } from '@/platform/notifications';

/** Sets the badge already; nothing else arrives or waits. */
export const notificationManager = {
  isInitialized: false,
  async initialize(): Promise<void> {
    notificationManager.isInitialized = true;
  },
  async cleanup(): Promise<void> {
    notificationManager.isInitialized = false;
  },
  setBadgeCount: (count: number): Promise<void> => localNotifications.setBadge(count),
  /** The id of the notification whose press brought the person here, unless it is older than that. */
  consumeLaunchTap: (_boundary?: number): string | null => null,
};

declare module '@/core/services' {
  interface PartyServices {
    notificationManager: typeof notificationManager;
  }
}
