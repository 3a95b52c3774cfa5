/**
 * What the process is told before it draws anything: the system may have woken it without
 * screens, for a push, a press on a notification or a round of background work.
 */
import { enableScreens } from 'react-native-screens';
import { globalEventEmitter } from '@/core/events/bus';
import { DatabaseManager } from '@/data/database/manager';
import { backgroundFetch } from '@/platform/backgroundFetch';
import { localNotifications } from '@/platform/notifications';
import { push } from '@/platform/push';
import type { PushMessage } from '@/platform/push/types';
import { installServerClock } from '@/remote/api/clock';
import { createAppEventRepositoryService } from '@/settings/events/appEventRepository';
import { headlessTask } from './background/tasks';
import { connectFloors } from './connections';
import { handleNotifeeBackgroundEvent, recordRecentMixedPayload } from './services/pending';

/** Leaves a trace of a push that nobody saw arrive. Only the trace is lost when that fails. */
async function recordPush(message: PushMessage): Promise<void> {
  recordRecentMixedPayload(message);
  const { id, title, body, data } = message;
  const silent = title === undefined && body === undefined;
  try {
    await DatabaseManager.initialize();
    await createAppEventRepositoryService(globalEventEmitter).create({
      object: 'notify',
      action: 'received',
      data: { context: { id, title, body, data, inApp: false, silent } },
      occurredAt: new Date(),
    });
  } catch {
    // The push itself was delivered.
  }
}

installServerClock();
connectFloors();
enableScreens();
push.onBackgroundMessage(recordPush);
backgroundFetch.registerHeadlessTask(headlessTask);
localNotifications.onBackgroundEvent(handleNotifeeBackgroundEvent);
