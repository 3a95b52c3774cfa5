/**
 * The task by which the system tells what becomes of notifications while the app is behind. It must be there as soon as
 * the script runs, so it names the library's task in place of loading the library, which no first screen needs.
 */
import { AppRegistry } from 'react-native';
import { NotificationEvents } from './events';
import { isNewPress } from './presses';
import type { LocalNotification, NotificationEvent, PressedNotification } from './types';

const TASK = 'app.notifee.notification-event';
/** In the order of the library's numbers. */
const TYPES = ['dismissed', 'pressed', 'pressed', 'delivered'] as const;

/** What the library hands out, as far as it is read. */
interface Given {
  readonly notification?: Partial<Pick<LocalNotification, 'id' | 'title' | 'body' | 'data'>>;
  readonly pressAction?: { readonly id: string };
}

export const DEFAULT_PRESS = 'default';

export const events = new NotificationEvents();

/** Each carries itself as text, for the library changes what it is given. The former generation's don't. */
function unpack({ id = '', title, body, data }: NonNullable<Given['notification']>): LocalNotification {
  if (typeof data?.own !== 'string') return { id, title, body, data };
  const own = JSON.parse(data.own);
  return { ...own, fireAt: own.fireAt && new Date(own.fireAt) };
}

export const isOwn = ({ notification }: Given): boolean => typeof notification?.data?.own === 'string';

export function readOwn({ notification, pressAction }: Given): PressedNotification | null {
  if (!notification?.id) return null;
  const actionId = pressAction?.id;
  return { ...unpack(notification), ...(actionId && actionId !== DEFAULT_PRESS && { actionId }) };
}

/** The same press reaches the app by several ways. */
export const isNews = ({ notification, pressAction }: Given): boolean =>
  isNewPress('own', `${notification?.data?.made ?? notification?.id}:${pressAction?.id ?? DEFAULT_PRESS}`);

export function readEvent({ type, detail }: { type: number; detail: Given }): NotificationEvent | null {
  const notification = readOwn(detail);
  const name = TYPES[type];
  return notification && name ? { type: name, notification } : null;
}

export async function hearBehind(given: { type: number; detail: Given }): Promise<void> {
  const event = readEvent(given);
  if (!event) return;
  // The start of the screens asks for the press that has caused it.
  if (event.type === 'pressed' && (events.presses.isEmpty || !isNews(given.detail))) return;
  await events.tellBehind(event);
}

export function handleInBackground(handler: (event: NotificationEvent) => Promise<void>): void {
  events.onBackground = handler;
  AppRegistry.registerHeadlessTask(TASK, () => hearBehind);
}
