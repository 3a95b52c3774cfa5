import { inBrowser } from '../host';
import { Listeners } from '../listeners';
import { onReset } from '../standIns/resets';
import type { AppPhase, AppState } from './types';

const listeners = new Listeners<AppPhase>();
let isSentAway = false;

const readPhase = (): AppPhase => (isSentAway || (inBrowser && document.hidden) ? 'background' : 'active');

let lastPhase = readPhase();

function follow(): void {
  const phase = readPhase();
  if (phase === lastPhase) return;
  lastPhase = phase;
  listeners.tell(phase);
}

if (inBrowser) document.addEventListener('visibilitychange', follow);

export const appState: AppState = {
  get current() {
    return readPhase();
  },
  watch: listeners.add,
};

function sendAway(value: boolean): void {
  isSentAway = value;
  follow();
}

export const appStateControls = {
  sendToBackground: () => sendAway(true),
  bringToForeground: () => sendAway(false),
};

onReset(() => sendAway(false));
