/**
 * By which ways the system tells what becomes of the app's notifications. They must be followed as soon as the script
 * runs, or before the first screen: so they are named here, and the library behind them isn't loaded for that.
 */
import { AppRegistry, NativeEventEmitter, type TurboModule, TurboModuleRegistry } from 'react-native';
import { NotificationEvents } from './events';
import { isNewPress } from './presses';
import type { LocalNotification, NotificationEvent, PressedNotification } from './types';

/** Of the task that runs while the app is behind as well as of the event while it is in front. */
const NEWS = 'app.notifee.notification-event';
/** In the order of the library's numbers. */
const TYPES = ['dismissed', 'pressed', 'pressed', 'delivered'] as const;

/** What the library hands out, as far as it is read. */
interface Given {
  readonly notification?: Partial<Pick<LocalNotification, 'id' | 'title' | 'body' | 'data'>>;
  readonly pressAction?: { readonly id: string };
}

interface News {
  readonly type: number;
  readonly detail: Given;
}

interface System extends TurboModule {
  getInitialNotification(): Promise<Given | null>;
  addListener(event: string): void;
  removeListeners(count: number): void;
}

/** Of the notification itself, in the place of a button. */
export const DEFAULT_PRESS = 'default';

export const events = new NotificationEvents();

/** Any app can send a press that only looks like one on ours. */
function parse(text: unknown): Partial<LocalNotification> | null {
  try {
    const own = typeof text === 'string' && JSON.parse(text);
    return typeof own === 'object' ? own : null;
  } catch {
    return null;
  }
}

/** Each carries itself as text, for the library changes what it is given. The former generation's don't. */
function unpack({ id = '', title, body, data }: NonNullable<Given['notification']>): LocalNotification {
  const own = parse(data?.own);
  return own ? { ...own, id, fireAt: own.fireAt && new Date(own.fireAt) } : { id, title, body, data };
}

export const isOwn = ({ notification }: Given): boolean => typeof notification?.data?.own === 'string';

export function readOwn({ notification, pressAction }: Given): PressedNotification | null {
  if (!notification?.id) return null;
  const actionId = pressAction?.id;
  return { ...unpack(notification), ...(actionId && actionId !== DEFAULT_PRESS && { actionId }) };
}

/** The same press reaches the app by several ways, not all of which name the button. Pressed once, it is gone. */
const isNews = ({ notification }: Given): boolean =>
  isNewPress('own', String(notification?.data?.made ?? notification?.id));

function readEvent({ type, detail }: News): NotificationEvent | null {
  const notification = readOwn(detail);
  const name = TYPES[type];
  return notification && name ? { type: name, notification } : null;
}

export async function hearBehind(given: News): Promise<void> {
  const event = readEvent(given);
  if (!event) return;
  // The start of the screens asks for the press that has caused it.
  if (event.type === 'pressed' && (events.presses.isEmpty || !isNews(given.detail))) return;
  await events.tellBehind(event);
}

export function handleInBackground(handler: (event: NotificationEvent) => Promise<void>): void {
  events.onBackground = handler;
  AppRegistry.registerHeadlessTask(NEWS, () => hearBehind);
}

const findSystem = () => TurboModuleRegistry.get<System>('NotifeeApiModule');
let isFollowed = false;

/** From now on those who listen hear what happens in front. */
export function followInFront(): typeof events {
  const system = isFollowed ? null : findSystem();
  if (system) {
    isFollowed = true;
    new NativeEventEmitter(system).addListener(NEWS, (given: News) => {
      const event = readEvent(given);
      if (event && (event.type !== 'pressed' || isNews(given.detail))) events.tell(event);
    });
  }
  return events;
}

export async function takeUnheardPress(): Promise<PressedNotification | null> {
  const press = await findSystem()?.getInitialNotification();
  return press && readOwn(press) && isNews(press) ? readOwn(press) : null;
}
