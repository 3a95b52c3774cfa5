/**
 * What reaches the phone's notification facility: pushed messages and the app's own
 * notifications come through one door, and each facility here takes its share.
 */
import * as Notifications from 'expo-notifications';
import { defineTask } from 'expo-task-manager';
import { AppState } from 'react-native';
import { openKeyValueStore } from '../keyValue';

/** A message as the push service hands it to a task. */
export interface RawPush {
  messageId?: string;
  data?: Record<string, unknown>;
  notification?: { title?: string | null; body?: string | null } | null;
}

type Response = Notifications.NotificationResponse;

const TASK = 'orvik-notifications';

let onBackgroundPush: ((message: RawPush) => Promise<void>) | undefined;

export const isPushed = ({ request }: Notifications.Notification): boolean =>
  request.trigger !== null && 'type' in request.trigger && request.trigger.type === 'push';

const presses = openKeyValueStore('orvik-notification-presses');
const LATEST = 'latest';

/**
 * False for a press that was told before. The system keeps what it has started the screens with, and tells it again
 * when it draws them anew, for a larger font or out of the list of recent apps, also in another process.
 */
export function isNews({ notification }: Response): boolean {
  const press = `${notification.request.identifier}@${notification.date}`;
  if (presses.getString(LATEST) === press) return false;
  presses.set(LATEST, press);
  return true;
}

/** The last press, when nobody was there to hear of it: mostly the one that started the app. */
export function takeUnheard(isWanted: (notification: Notifications.Notification) => boolean): Response | null {
  const response = Notifications.getLastNotificationResponse();
  return response && isWanted(response.notification) && isNews(response) ? response : null;
}

// A message that arrives in front of the person is the app's to show.
Notifications.setNotificationHandler({
  handleNotification: async (notification) => {
    const isShown = !isPushed(notification);
    return { shouldShowBanner: isShown, shouldShowList: isShown, shouldPlaySound: isShown, shouldSetBadge: false };
  },
});

defineTask<RawPush | Response>(TASK, async ({ data }) => {
  // The task also runs in front, where the listeners have the same news.
  if (AppState.currentState === 'active') return;
  // Of presses it only hears for buttons, and ours have none.
  if (!('actionIdentifier' in data)) await onBackgroundPush?.(data);
});

/** Registered at process start, before the system delivers what woke the app. */
export function handleInBackground(handler: (message: RawPush) => Promise<void>): void {
  onBackgroundPush = handler;
  void Notifications.registerTaskAsync(TASK).catch(() => undefined);
}
