/** The app's notifications in the words of the library that draws them on Android. */
import { AndroidImportance, AndroidStyle, type Notification, type NotificationAndroid } from 'react-native-notify-kit';
import { DEFAULT_PRESS } from './systemEvents';
import type { LocalNotification, NotificationImportance } from './types';

export const IMPORTANCES: Record<NotificationImportance, AndroidImportance> = {
  min: AndroidImportance.MIN,
  low: AndroidImportance.LOW,
  default: AndroidImportance.DEFAULT,
  high: AndroidImportance.HIGH,
};

/** As the plugin of the pushes has them. */
const ICON = 'notification_icon';
const COLOR = '#ffb300';

const LIGHT_MS = 500;

/** The library takes texts for HTML. */
const ESCAPED: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '\n': '<br>' };
const toHtml = (text: string | undefined): string | undefined =>
  text?.replace(/[&<\n]/g, (sign) => ESCAPED[sign] ?? sign);

/** It refuses a pattern with a length of 0, or one that ends with a wait. */
export function toPattern(given: readonly number[] | undefined): number[] | undefined {
  if (!given?.length) return undefined;
  const lengths = given.map((length) => Math.max(1, Math.round(length)));
  return lengths.length % 2 ? [...lengths, 1] : lengths;
}

/** Sounds that the build brings have lost their endings there. */
export const toSound = (file: string): string => file.replace(/\.(m4a|mp3|wav|aac|ogg)$/i, '');

/** A long text can be opened to its end; the library cuts it otherwise. It refuses an empty one. */
function styleOf({ imageUrl, body }: LocalNotification): NotificationAndroid['style'] {
  if (imageUrl) return { type: AndroidStyle.BIGPICTURE, picture: imageUrl };
  const text = toHtml(body);
  return text ? { type: AndroidStyle.BIGTEXT, text } : undefined;
}

export function toAndroid(notification: LocalNotification, channelId: string, made: number): Notification {
  const { id, title, subtitle, body, sound, imageUrl, color = COLOR, lightColor, importance, actions } = notification;
  return {
    id,
    title: toHtml(title),
    subtitle: toHtml(subtitle),
    body: toHtml(body),
    data: { own: JSON.stringify(notification), made: `${id}@${made}` },
    android: {
      channelId,
      smallIcon: ICON,
      color,
      pressAction: { id: DEFAULT_PRESS },
      ...(imageUrl && { largeIcon: imageUrl }),
      style: styleOf(notification),
      actions: actions?.map(({ id: actionId, title: name, icon, input }) => ({
        title: toHtml(name) ?? '',
        icon,
        ...(input && { input }),
        pressAction: { id: actionId, launchActivity: 'default' },
      })),
      // Phones before Android 8 have no channels.
      ...(sound && { sound: toSound(sound) }),
      ...(importance && { importance: IMPORTANCES[importance] }),
      vibrationPattern: toPattern(notification.vibration),
      ...(lightColor && { lights: [lightColor, LIGHT_MS, LIGHT_MS] }),
    },
  };
}
