import { appState } from '../appState/index.web';
import { Listeners } from '../listeners';
import { Launches } from '../standIns/launches';
import { onReset } from '../standIns/resets';
import type { Push, PushMessage } from './types';

const FIRST_TOKEN = 'browser-push-token';

const tokens = new Listeners<string>();
const arrivals = new Listeners<PushMessage>();
const openings = new Listeners<PushMessage>();
const launches = new Launches('push', openings);

let token = FIRST_TOKEN;
let backgroundHandler: ((message: PushMessage) => Promise<void>) | undefined;

export const push: Push = {
  register: async () => token,
  unregister: async () => undefined,
  watchToken: tokens.add,
  watch: arrivals.add,
  onBackgroundMessage: (handler) => {
    backgroundHandler = handler;
  },
  initial: async () => launches.read(),
  watchOpened: openings.add,
};

export const pushControls = {
  /** A message from the server: to the listeners in front, to the background handler behind. */
  async deliverPush(message: PushMessage): Promise<void> {
    if (appState.current === 'background') await backgroundHandler?.(message);
    else arrivals.tell(message);
  },
  /** The person presses a delivered message. While nobody listens, the press starts the app. */
  pressPush: (message: PushMessage): void => launches.tell(message),
  renewPushToken(renewed: string): void {
    token = renewed;
    tokens.tell(renewed);
  },
};

onReset(() => {
  token = FIRST_TOKEN;
});
