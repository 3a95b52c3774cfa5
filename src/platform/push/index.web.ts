import { appState, appStateControls } from '../appState/index.web';
import { inBrowser } from '../host';
import { Listeners } from '../listeners';
import { isAppClosed, Launches } from '../standIns/launches';
import { onReset } from '../standIns/resets';
import type { Push, PushMessage } from './types';

const tokens = new Listeners<string>();
const arrivals = new Listeners<PushMessage>();
const openings = new Listeners<PushMessage>();
const launches = new Launches('push', openings);
const shown = new Map<string, PushMessage>();

let token: string | undefined;
let line: WebSocket | undefined;
let backgroundHandler: ((message: PushMessage) => Promise<void>) | undefined;

/** The development backend is the push service, too. Released builds for browsers have none. */
function follow(given: string): void {
  const service = process.env.EXPO_PUBLIC_API_HOST;
  if (!inBrowser || !service || !(__DEV__ || process.env.EXPO_PUBLIC_PLAYED_PHONE)) return;
  line?.close();
  line = new WebSocket(`${service.replace(/^http/, 'ws')}/push/${given}`);
  line.onmessage = ({ data }) => void pushControls.deliverPush(JSON.parse(String(data)));
}

export const push: Push = {
  register: async () => {
    if (!token) {
      token = `browser-${Math.random().toString(36).slice(2)}`;
      follow(token);
    }
    return token;
  },
  unregister: async () => {
    token = undefined;
    line?.close();
  },
  watchToken: tokens.add,
  watch: arrivals.add,
  onBackgroundMessage: (handler) => {
    backgroundHandler = handler;
  },
  takeUnheardPress: async () => launches.take(),
  watchOpened: openings.add,
};

/** As phones do when all notifications of the app go. */
export const clearShownPushes = (): void => shown.clear();

export const pushControls = {
  /** A message from the server. While the app isn't in front, the phone shows it, or wakes the app when it has no text. */
  async deliverPush(message: PushMessage): Promise<void> {
    const { id = '', title, body } = message;
    if (appState.current === 'active' && !isAppClosed()) arrivals.tell(message);
    else if (title || body) shown.set(id, message);
    else await backgroundHandler?.(message);
  },
  shownPushes: (): readonly PushMessage[] => [...shown.values()],
  /** The person presses a message: one that is shown, by its id, or any other. While nobody listens, it starts the app. */
  pressPush(pressed: string | PushMessage): void {
    const message = typeof pressed === 'string' ? shown.get(pressed) : pressed;
    if (!message) throw new Error(`No push ${String(pressed)} is shown`);
    shown.delete(message.id ?? '');
    appStateControls.bringToForeground();
    launches.tell(message);
  },
  renewPushToken(renewed: string): void {
    token = renewed;
    follow(renewed);
    tokens.tell(renewed);
  },
};

onReset(() => {
  token = undefined;
  clearShownPushes();
});
