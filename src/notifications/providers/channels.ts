/** Android drops what names a channel that nobody has made, and puts pushes for one among "Miscellaneous". */
import { translate } from '@/core/i18n/translate';
import type { NotificationChannel } from '@/platform/notifications/types';

const SOUND = 'wifion.m4a';
/** The ids are in use on people's phones, where each has its own settings. */
const CHANNELS = [
  { id: 'notify', importance: 'default', sound: SOUND },
  { id: 'critical', importance: 'high', sound: SOUND },
  { id: 'silent', importance: 'min', sound: null },
] as const;

/** In the language of the app, for people see them in the phone's settings. */
export const getUsualChannels = (): NotificationChannel[] =>
  CHANNELS.map((channel) => ({
    ...channel,
    name: translate(`reminders.channels.${channel.id}.name`),
    description: translate(`reminders.channels.${channel.id}.description`),
  }));
