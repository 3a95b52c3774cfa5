/**
 * What reaches the phone's notification facility: pushed messages and the app's own
 * notifications come through one door, and each facility here takes its share.
 */
import * as Notifications from 'expo-notifications';
import { defineTask } from 'expo-task-manager';
import { AppState } from 'react-native';

/** A message as the push service hands it to a task. */
export interface RawPush {
  messageId?: string;
  data?: Record<string, unknown>;
  notification?: { title?: string | null; body?: string | null } | null;
}

type Response = Notifications.NotificationResponse;

const TASK = 'orvik-notifications';

const handlers: { push?: (message: RawPush) => Promise<void>; response?: (response: Response) => Promise<void> } = {};

export const isPushed = ({ request }: Notifications.Notification): boolean =>
  request.trigger !== null && 'type' in request.trigger && request.trigger.type === 'push';

let launch: Response | null | undefined;

/**
 * The press that started the app. The system tells the last press of all: asked once, before
 * anyone follows the presses in the running app, that is this one.
 */
export function launchResponse(): Response | null {
  if (launch === undefined) launch = Notifications.getLastNotificationResponse();
  return launch;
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
  if ('actionIdentifier' in data) await handlers.response?.(data);
  else await handlers.push?.(data);
});

/** Registered at process start, before the system delivers what woke the app. */
export function handleInBackground(added: typeof handlers): void {
  Object.assign(handlers, added);
  void Notifications.registerTaskAsync(TASK).catch(() => undefined);
}
