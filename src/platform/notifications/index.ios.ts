import * as Notifications from 'expo-notifications';
import { clock } from '../clock';
import { files } from '../files';
import { pushBadge } from '../nativeModules';
import { pictures } from '../pictures';
import { isNews, isPushed, takeUnheard, toLocal } from './arrivals';
import type { LocalNotification, LocalNotifications, NotificationChannel, PressedNotification } from './types';

type Response = Notifications.NotificationResponse;

/** Without it nobody would be told that a notification was wiped away. */
const DISMISSED = 'com.apple.UNNotificationDismissActionIdentifier';

/** An iPhone has none: what they say holds for each notification that names one. */
const channels = new Map<string, NotificationChannel>();

/** The build brings them in a form of their own, since compressed ones are not played. */
const toSound = (file: string): string => file.replace(/\.m4a$/, '.wav');

function soundOf({ sound, channelId = '' }: LocalNotification): string | boolean {
  const file = sound === undefined ? channels.get(channelId)?.sound : sound;
  return file === null ? false : file ? toSound(file) : true;
}

/** The system knows few kinds of pictures, and takes the file away from where it lies. Without it when it can't be had. */
async function attach({ id, imageUrl: source }: LocalNotification) {
  if (!source) return undefined;
  const path = `${files.temporaryPath}/notification-${id.replace(/\W/g, '')}.jpg`;
  try {
    const size = await pictures.readSize(source);
    await pictures.draw({ source, path, size, centre: { x: size.width / 2, y: size.height / 2 }, format: 'jpeg' });
    return [{ identifier: id, url: files.toUri(path), type: null }];
  } catch {
    return undefined;
  }
}

/** Buttons belong to a kind of notification, which has to be known before. */
async function nameKind({ actions = [] }: LocalNotification): Promise<string> {
  const kind = ['orvik', ...actions.map(({ id }) => id.replace(/\W/g, ''))].join('_');
  await Notifications.setNotificationCategoryAsync(
    kind,
    actions.map(({ id, title, input, destructive }) => ({
      identifier: id,
      buttonTitle: title,
      ...(input && { textInput: { submitButtonTitle: title, placeholder: '' } }),
      options: { opensAppToForeground: true, isDestructive: destructive },
    })),
    { customDismissAction: true },
  );
  return kind;
}

async function show(notification: LocalNotification): Promise<void> {
  const { id, title, subtitle, body, badge, interruptionLevel, fireAt } = notification;
  const [attachments, categoryIdentifier] = await Promise.all([attach(notification), nameKind(notification)]);
  const content = { title, subtitle, body, badge, interruptionLevel, categoryIdentifier, attachments };
  await Notifications.scheduleNotificationAsync({
    identifier: id,
    content: { ...content, sound: soundOf(notification), data: { own: JSON.stringify(notification) } },
    // The system would drop one whose time has come while it was prepared.
    trigger:
      fireAt && fireAt.getTime() > clock.deviceNow()
        ? { type: Notifications.SchedulableTriggerInputTypes.DATE, date: fireAt }
        : null,
  });
}

/** Each carries itself, for the system tells neither its time nor its picture. */
function unpack(request: Notifications.NotificationRequest): LocalNotification {
  const { own } = request.content.data ?? {};
  if (typeof own !== 'string') return toLocal(request);
  const given = JSON.parse(own);
  return { ...given, fireAt: given.fireAt && new Date(given.fireAt) };
}

const isOwn = (notification: Notifications.Notification): boolean => !isPushed(notification);

function readPress({ notification, actionIdentifier: actionId }: Response): PressedNotification {
  const isButton = actionId !== Notifications.DEFAULT_ACTION_IDENTIFIER;
  return { ...unpack(notification.request), ...(isButton && { actionId }) };
}

function watch(isWanted: (response: Response) => boolean, tell: (response: Response) => void): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener((response) => {
    if (isOwn(response.notification) && isWanted(response)) tell(response);
  });
  return () => subscription.remove();
}

const wasDismissed = ({ actionIdentifier }: Response): boolean => actionIdentifier === DISMISSED;

export const localNotifications: LocalNotifications = {
  createChannel: async (channel) => void channels.set(channel.id, channel),
  show,
  cancel: async (id) => {
    await Notifications.cancelScheduledNotificationAsync(id);
    await Notifications.dismissNotificationAsync(id);
  },
  cancelScheduled: Notifications.cancelScheduledNotificationAsync,
  cancelAll: async () => {
    await Notifications.cancelAllScheduledNotificationsAsync();
    await Notifications.dismissAllNotificationsAsync();
  },
  clearShown: Notifications.dismissAllNotificationsAsync,
  scheduled: async () => (await Notifications.getAllScheduledNotificationsAsync()).map(unpack),
  shown: async () =>
    (await Notifications.getPresentedNotificationsAsync()).filter(isOwn).map(({ request }) => unpack(request)),
  takeUnheardPress: async () => {
    const response = takeUnheard(isOwn);
    return response && !wasDismissed(response) ? readPress(response) : null;
  },
  watchPressed: (listener) =>
    watch(
      (response) => !wasDismissed(response) && isNews(response),
      (response) => listener(readPress(response)),
    ),
  watchDismissed: (listener) => watch(wasDismissed, ({ notification }) => listener(unpack(notification.request))),
  // The app hears of both as it would in front: a press brings it there.
  onBackgroundEvent: () => undefined,
  readBadge: Notifications.getBadgeCountAsync,
  setBadge: async (count) => {
    await Notifications.setBadgeCountAsync(count);
    await pushBadge?.resetBadgeCounter(count);
  },
};
