import * as Notifications from 'expo-notifications';
import notifee, { AlarmType, type Event, TriggerType } from 'react-native-notify-kit';
import { clock } from '../clock';
import { IMPORTANCES, toAndroid, toPattern, toSound } from './androidNotification';
import { toLocal } from './arrivals';
import { events, handleInBackground, hearBehind, isNews, isOwn, readEvent, readOwn } from './backgroundTask';
import type { LocalNotification, LocalNotifications } from './types';

/** Where one goes that names no channel. */
const USUAL = 'notify';

function hearInFront(given: Event): void {
  const event = readEvent(given);
  if (event && (event.type !== 'pressed' || isNews(given.detail))) events.tell(event);
}

let isFollowed = false;

/** The library, which is loaded when somebody first needs it. Its own background task then replaces ours. */
function library(): typeof notifee {
  if (!isFollowed) {
    isFollowed = true;
    notifee.onBackgroundEvent(hearBehind);
    notifee.onForegroundEvent(hearInFront);
  }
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

/** What an earlier version has scheduled with another library. Here it is found when it is to be changed. */
async function takeOver(): Promise<void> {
  for (const request of await Notifications.getAllScheduledNotificationsAsync()) {
    await show(toLocal(request));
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
  scheduled: async () => {
    await takeOver();
    return (await library().getTriggerNotifications()).flatMap((one) => readOwn(one) ?? []);
  },
  // The library also lists what others have shown.
  shown: async () => (await library().getDisplayedNotifications()).flatMap((one) => (isOwn(one) && readOwn(one)) || []),
  takeUnheardPress: async () => {
    const press = await library().getInitialNotification();
    return press && readOwn(press) && isNews(press) ? readOwn(press) : null;
  },
  watchPressed: (listener) => {
    library();
    return events.presses.add(listener);
  },
  watchDismissed: (listener) => {
    library();
    return events.dismissals.add(listener);
  },
  onBackgroundEvent: handleInBackground,
  readBadge: Notifications.getBadgeCountAsync,
  setBadge: async (count) => {
    await Notifications.setBadgeCountAsync(count);
  },
};
