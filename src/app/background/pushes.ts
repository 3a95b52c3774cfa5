import { globalEventEmitter } from '@/core/events/bus';
import { verifyAuthState } from '@/data/auth/authState';
import { DatabaseManager } from '@/data/database/manager';
import { showSilentPush } from '@/notifications/backgroundEvents';
import { recordRecentMixedPayload } from '@/notifications/duplicateGuard';
import { isForAnother } from '@/notifications/pushPayload';
import { isUnserved } from '@/notifications/pushReturn';
import type { PushMessage } from '@/platform/push/types';
import { createAppEventRepositoryService } from '@/settings/events/appEventRepository';

/**
 * Leaves a trace of a push that nobody saw arrive. Only the trace is lost when that fails. What is meant for the last
 * person, as all that comes while nobody is signed in, the next one would upload as their own.
 */
export async function recordPush(message: PushMessage): Promise<void> {
  if (isUnserved()) return;
  recordRecentMixedPayload(message);
  if (isForAnother(message.data) || !(await verifyAuthState()).isAuthenticated) return;
  await showSilentPush(message).catch(() => undefined);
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
