/** The push service of builds for China. It shows its messages itself, also while the app is in front. */
import JCore from 'jcore-react-native';
import JPush from 'jpush-react-native';
import { openKeyValueStore } from '../keyValue';
import { Listeners } from '../listeners';
import type { Push, PushMessage } from './types';

interface Given {
  readonly messageID?: string;
  readonly title?: string;
  readonly content?: string;
  readonly extras?: Record<string, unknown>;
  readonly notificationEventType?: string;
}

const tokens = new Listeners<string>();
const arrivals = new Listeners<PushMessage>();
const openings = new Listeners<PushMessage>();

/** The service may do nothing for somebody who hasn't accepted the terms, which comes before the first sign-in. */
const kept = openKeyValueStore('orvik-china-push');
const ALLOWED = 'isAllowed';

function hear({ messageID: id, title, content: body, extras: data = {}, notificationEventType }: Given): void {
  const message = { id, title, body, data, isShown: true };
  if (notificationEventType === 'notificationOpened') openings.tell(message);
  else if (notificationEventType === 'notificationArrived') arrivals.tell(message);
}

/** Empty until the service knows the phone. */
const readToken = (): Promise<string> =>
  new Promise((resolve) => JPush.getRegistrationID(({ registerID }) => resolve(registerID ?? '')));

let isStarted = false;

/** Its listeners can't be taken away again, and must be there first: the start tells of the press that began the app. */
function start(): void {
  kept.set(ALLOWED, true);
  JCore.setAuth(true);
  if (isStarted) return;
  isStarted = true;
  JPush.addNotificationListener(hear);
  JPush.addConnectEventListener(async ({ connectEnable }) => {
    const token = connectEnable && (await readToken());
    if (token) tokens.tell(token);
  });
  // Android has key and channel from the manifest.
  JPush.init({ appKey: '', channel: '', production: true });
}

export const chinaPush: Push = {
  register: async () => {
    start();
    // A sign-out has stopped it, which outlives the process.
    JPush.resumePush();
    return readToken();
  },
  unregister: async () => JPush.stopPush(),
  watchToken: tokens.add,
  watch: arrivals.add,
  // It runs nothing while the app is behind. This is the start of the process, where it would begin by itself.
  onBackgroundMessage: () => {
    if (!kept.getBoolean(ALLOWED)) JCore.setAuth(false);
  },
  takeUnheardPress: async () => null,
  watchOpened: openings.add,
};
