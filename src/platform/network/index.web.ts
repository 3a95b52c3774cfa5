import { inBrowser } from '../host';
import { Listeners } from '../listeners';
import { onReset } from '../standIns/resets';
import type { Network, NetworkState } from './types';

const listeners = new Listeners<NetworkState>();
let isCutOff = false;

export function isOffline(): boolean {
  return isCutOff || (inBrowser && !navigator.onLine);
}

function readState(): NetworkState {
  const isConnected = !isOffline();
  return { isConnected, isInternetReachable: isConnected, type: isConnected ? 'wifi' : 'none' };
}

const tellAll = () => listeners.tell(readState());

if (inBrowser) {
  window.addEventListener('online', tellAll);
  window.addEventListener('offline', tellAll);
}

export const network: Network = {
  read: async () => readState(),
  watch: (listener) => {
    const stop = listeners.add(listener);
    listener(readState());
    return stop;
  },
};

function cutOff(value: boolean): void {
  if (isCutOff === value) return;
  isCutOff = value;
  tellAll();
}

export const networkControls = {
  goOffline: () => cutOff(true),
  goOnline: () => cutOff(false),
};

onReset(() => cutOff(false));
