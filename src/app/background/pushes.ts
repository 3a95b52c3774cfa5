import { globalEventEmitter } from '@/core/events/bus';
import { logger } from '@/core/log/logger';
import { DatabaseManager } from '@/data/database/manager';
import type { LocalNotificationEvent } from '@/platform/notifications/types';
import type { PushMessage } from '@/platform/push/types';
import { createAppEventRepositoryService } from '@/settings/events/appEventRepository';
import { tellAreas } from '../party/areas/begin';

const log = logger('pushes');

/** Leaves a trace of a push that nobody saw arrive. Only the trace is lost when that fails. */
export async function recordPush(message: PushMessage): Promise<void> {
  await tellAreas((area) => area.onBackgroundPush?.(message)).catch((cause: unknown) =>
    log.warn('A push was not dealt with', {}, cause),
  );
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

export const handleBackgroundNotification = (event: LocalNotificationEvent): Promise<void> =>
  tellAreas((area) => area.onBackgroundNotification?.(event));
