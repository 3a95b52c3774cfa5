/**
 * What reaches the phone's notification facility: pushed messages and the app's own
 * notifications come through one door, and each facility here takes its share.
 */
import * as Notifications from 'expo-notifications';
import { defineTask } from 'expo-task-manager';
import { AppState, Platform } from 'react-native';
import { Listeners } from '../listeners';
import { isNewPress } from './presses';
import type { LocalNotification } from './types';

/** A message as the push service hands it to a task. */
export interface RawPush {
  messageId?: string;
  data?: Record<string, unknown>;
  notification?: { title?: string | null; body?: string | null; imageUrl?: string | null } | null;
}

type Response = Notifications.NotificationResponse;

const TASK = 'orvik-notifications';

let onBackgroundPush: ((message: RawPush) => Promise<void>) | undefined;

export function toLocal({ identifier, content, trigger }: Notifications.NotificationRequest): LocalNotification {
  // What is asked for as `date` comes back under another name, which the library's types lack.
  const time = trigger && 'value' in trigger ? trigger.value : undefined;
  return {
    id: identifier,
    title: content.title ?? undefined,
    body: content.body ?? undefined,
    data: content.data,
    fireAt: typeof time === 'number' ? new Date(time) : undefined,
  };
}

export const isPushed = ({ request }: Notifications.Notification): boolean =>
  request.trigger !== null && 'type' in request.trigger && request.trigger.type === 'push';

export const isNews = ({ notification }: Response): boolean =>
  isNewPress('latest', `${notification.request.identifier}@${notification.date}`);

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

/** Messages without a text that reach an iPhone while the app is in front: nobody else there tells of them. */
export const silentArrivals = new Listeners<RawPush>();

defineTask<RawPush | Response>(TASK, async ({ data }) => {
  // The task also runs in front, where the listeners have the same news.
  if (AppState.currentState === 'active') {
    if (Platform.OS === 'ios' && !('actionIdentifier' in data) && !data.notification) silentArrivals.tell(data);
    return;
  }
  // Of presses it only hears for buttons, and ours have none.
  if (!('actionIdentifier' in data)) await onBackgroundPush?.(data);
});

/** Registered at process start, before the system delivers what woke the app. */
export function handleInBackground(handler: (message: RawPush) => Promise<void>): void {
  onBackgroundPush = handler;
  void Notifications.registerTaskAsync(TASK).catch(() => undefined);
}
