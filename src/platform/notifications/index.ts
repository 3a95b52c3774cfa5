import * as Notifications from 'expo-notifications';
import notifee, { AlarmType, TriggerType } from 'react-native-notify-kit';
import { clock } from '../clock';
import { IMPORTANCES, toAndroid, toPattern, toSound } from './androidNotification';
import { toLocal } from './arrivals';
import { followInFront, handleInBackground, hearBehind, isOwn, readOwn, takeUnheardPress } from './systemEvents';
import type { LocalNotification, LocalNotifications } from './types';

/** Where one goes that names no channel. */
const USUAL = 'notify';

let isOpen = false;

/** The library, which is loaded when somebody first shows or asks for something. Its background task replaces ours. */
function library(): typeof notifee {
  if (!isOpen) notifee.onBackgroundEvent(hearBehind);
  isOpen = true;
  return notifee;
}

/** A channel's manners are fixed once it is made: whoever wants others gets a channel of their own. */
async function findChannel({
  channelId = USUAL,
  importance,
  vibration,
  lightColor,
}: LocalNotification): Promise<string> {
  if (!importance && !vibration && !lightColor) return channelId;
  const usual = await library().getChannel(channelId);
  if (!usual) return channelId;
  return library().createChannel({
    ...usual,
    id: [channelId, importance, lightColor, vibration?.join('-')].filter(Boolean).join(' '),
    sound: usual.soundURI,
    importance: importance ? IMPORTANCES[importance] : usual.importance,
    vibrationPattern: toPattern(vibration),
    lightColor,
  });
}

async function show(notification: LocalNotification): Promise<void> {
  const { fireAt } = notification;
  const drawn = toAndroid(notification, await findChannel(notification), clock.deviceNow());
  // The library refuses a time that has come while the notification was prepared.
  if (fireAt && fireAt.getTime() > clock.deviceNow()) {
    const alarmManager = { type: AlarmType.SET_EXACT_AND_ALLOW_WHILE_IDLE };
    const trigger = { type: TriggerType.TIMESTAMP, timestamp: fireAt.getTime(), alarmManager } as const;
    await library().createTriggerNotification(drawn, trigger);
  } else {
    await library().displayNotification(drawn);
  }
}

/**
 * What an earlier version has scheduled with another library. Here it is found when it is to be changed. One that is
 * refused is given up: nobody would get to the others.
 */
async function takeOver(): Promise<void> {
  for (const request of await Notifications.getAllScheduledNotificationsAsync()) {
    await show(toLocal(request)).catch(() => undefined);
    await Notifications.cancelScheduledNotificationAsync(request.identifier);
  }
}

export const localNotifications: LocalNotifications = {
  createChannel: async ({ importance = 'default', sound = 'default', ...channel }) => {
    const manners = { importance: IMPORTANCES[importance], ...(sound && { sound: toSound(sound) }) };
    await library().createChannel({ ...channel, ...manners });
  },
  show,
  cancel: (id) => library().cancelNotification(id),
  cancelScheduled: (id) => library().cancelTriggerNotification(id),
  cancelAll: () => library().cancelAllNotifications(),
  clearShown: () => library().cancelDisplayedNotifications(),
  scheduled: async () => {
    await takeOver();
    return (await library().getTriggerNotifications()).flatMap((one) => readOwn(one) ?? []);
  },
  // The library also lists what others have shown.
  shown: async () => (await library().getDisplayedNotifications()).flatMap((one) => (isOwn(one) && readOwn(one)) || []),
  takeUnheardPress,
  watchPressed: (listener) => followInFront().presses.add(listener),
  watchDismissed: (listener) => followInFront().dismissals.add(listener),
  onBackgroundEvent: handleInBackground,
  readBadge: Notifications.getBadgeCountAsync,
  setBadge: async (count) => {
    await Notifications.setBadgeCountAsync(count);
  },
};
