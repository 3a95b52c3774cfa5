import { prefetchMessageResources } from '@/messages/prefetch';
import { NotificationListScreen } from '@/notifications/notices/NotificationListScreen';
import { NotifyWidget } from '@/notifications/notices/notifyWidget';
import { NotificationManager } from '@/notifications/notificationManager';
import { followPushToken } from '@/notifications/pushRegistration';
import { ReminderService } from '@/notifications/reminderService';
import { localNotifications } from '@/platform/notifications';
import { AppBadge } from '../../background/badge';
import { trackAppLaunch } from '../../background/launchReport';
import { page } from '../../navigation/routeOptions';
import { runAll } from '../../services/lifetime';
import type { Area } from './area';

export const notifications = {
  services: {
    notificationManager: (services) => new NotificationManager(services, (id) => prefetchMessageResources(id)),
    reminderService: (services) => new ReminderService(services),
  },
  begin: {
    beforeScreens: ({ notificationManager }, mode) => notificationManager.begin(mode),
    settled: ({ eventEmitter, reminderService }) => {
      // It tells which notification brought the person here.
      trackAppLaunch();
      const ends = [followPushToken(eventEmitter), reminderService.begin()];
      return () => runAll(ends);
    },
  },
  beside: () => AppBadge,
  widgets: { notify: () => NotifyWidget },
  routes: {
    Notifications: { screen: () => NotificationListScreen, options: () => page('slide_from_bottom'), takes: [] },
  },
  forget: () => runAll([localNotifications.cancelAll, () => localNotifications.setBadge(0)]),
} satisfies Area;
