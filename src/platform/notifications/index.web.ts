import { appState, appStateControls } from '../appState/index.web';
import { inBrowser } from '../host';
import { clearShownPushes } from '../push/index.web';
import { isAppClosed, Launches } from '../standIns/launches';
import { onReset } from '../standIns/resets';
import { NotificationEvents } from './events';
import type { LocalNotification, LocalNotifications } from './types';

/** Timers take no longer delay than this; a later notification waits in several steps. */
const LONGEST_DELAY = 2 ** 31 - 1;

const events = new NotificationEvents();
const launches = new Launches('notification', events.presses);
const waiting = new Map<string, { notification: LocalNotification; timer: ReturnType<typeof setTimeout> }>();
const shown = new Map<string, LocalNotification>();
const channelIds = new Set<string>();

let badge = 0;

const isBehind = (): boolean => appState.current !== 'active' || isAppClosed();

/** Draws it with the browser's own notifications where the person has allowed them. */
function draw({ id, title = '', body, imageUrl }: LocalNotification): void {
  if (!inBrowser || !('Notification' in window) || Notification.permission !== 'granted') return;
  const drawn = new Notification(title, { body, icon: imageUrl, tag: id });
  drawn.onclick = () => {
    window.focus();
    notificationControls.pressNotification(id);
  };
}

function deliver(notification: LocalNotification): void {
  waiting.delete(notification.id);
  shown.set(notification.id, notification);
  draw(notification);
  if (isBehind()) void events.tellBehind({ type: 'delivered', notification });
}

function waitFor(notification: LocalNotification, fireAt: Date): void {
  const delay = fireAt.getTime() - Date.now();
  const timer = setTimeout(
    () => (delay > LONGEST_DELAY ? waitFor(notification, fireAt) : deliver(notification)),
    Math.min(delay, LONGEST_DELAY),
  );
  waiting.set(notification.id, { notification, timer });
}

function cancel(id: string): void {
  cancelScheduled(id);
  shown.delete(id);
}

function cancelScheduled(id: string): void {
  clearTimeout(waiting.get(id)?.timer);
  waiting.delete(id);
}

/** Takes one that is shown out of the person's sight. */
function takeAway(id: string): LocalNotification {
  const notification = shown.get(id);
  if (!notification) throw new Error(`No notification ${id} is shown`);
  shown.delete(id);
  return notification;
}

function cancelAll(): void {
  for (const id of [...waiting.keys(), ...shown.keys()]) cancel(id);
}

export const localNotifications: LocalNotifications = {
  createChannel: async ({ id }) => void channelIds.add(id),
  show: async (notification) => {
    cancel(notification.id);
    if (notification.fireAt && notification.fireAt.getTime() > Date.now()) waitFor(notification, notification.fireAt);
    else deliver(notification);
  },
  cancel: async (id) => cancel(id),
  cancelScheduled: async (id) => cancelScheduled(id),
  cancelAll: async () => {
    cancelAll();
    clearShownPushes();
  },
  clearShown: async () => {
    shown.clear();
    clearShownPushes();
  },
  scheduled: async () => [...waiting.values()].map(({ notification }) => notification),
  shown: async () => [...shown.values()],
  takeUnheardPress: async () => launches.take(),
  watchPressed: events.presses.add,
  watchDismissed: events.dismissals.add,
  onBackgroundEvent: (handler) => {
    events.onBackground = handler;
  },
  readBadge: async () => badge,
  setBadge: async (count) => {
    badge = count;
    if (inBrowser) await navigator.setAppBadge?.(count).catch(() => undefined);
  },
};

export const notificationControls = {
  /** Without its own, Android would not show a notification. */
  notificationChannels: () => [...channelIds],
  shownNotifications: () => [...shown.values()],
  /** Or one of its buttons. Brings the app to the front; while nobody listens, the press starts it. */
  pressNotification(id: string, actionId?: string): void {
    const notification = actionId ? { ...takeAway(id), actionId } : takeAway(id);
    const isHeardBehind = isBehind() && !isAppClosed() && !events.presses.isEmpty;
    appStateControls.bringToForeground();
    if (isHeardBehind) void events.tellBehind({ type: 'pressed', notification });
    else launches.tell(notification);
  },
  dismissNotification(id: string): void {
    const notification = takeAway(id);
    if (isBehind()) void events.tellBehind({ type: 'dismissed', notification });
    else events.tell({ type: 'dismissed', notification });
  },
};

onReset(() => {
  cancelAll();
  channelIds.clear();
  badge = 0;
});
