import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { NotifyWidget } from '@/notifications/notifyWidget';
import { localNotifications } from '@/platform/notifications';
import { AppBadge } from '../../background/badge';
import { trackAppLaunch } from '../../background/launchReport';
import type { Area, Mode } from './area';
import { notificationManager } from './coming/notifications';

const log = logger('PartyApp');

async function start({ notificationManager }: PartyServices, { signal }: Mode): Promise<() => Promise<void>> {
  try {
    await notificationManager.initialize();
  } catch (cause) {
    log.error('Failed to initialize notification system:', cause);
  }
  // By now it is known which notification brought the person here.
  if (!signal.aborted) trackAppLaunch();
  return () => notificationManager.cleanup();
}

export const notifications = {
  services: { notificationManager: () => notificationManager },
  begin: { settled: start },
  widgets: { notify: () => NotifyWidget },
  beside: () => AppBadge,
  forget: () => localNotifications.setBadge(0),
} satisfies Area;
