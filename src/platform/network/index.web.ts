import { inBrowser } from '../host';
import { Listeners } from '../listeners';
import { onReset } from '../standIns/resets';
import type { Network, NetworkState } from './types';

const listeners = new Listeners<NetworkState>();
let isCutOff = false;
/** A network by name, and whether it leads anywhere before somebody has signed in at its page. */
let wifi: { readonly ssid: string; readonly isInternetReachable: boolean } | null = null;

export function isOffline(): boolean {
  return isCutOff || (inBrowser && !navigator.onLine);
}

function readState(): NetworkState {
  const isConnected = !isOffline();
  if (!isConnected) return { isConnected, isInternetReachable: false, type: 'none' };
  const { ssid, isInternetReachable = true } = wifi ?? {};
  return { isConnected, isInternetReachable, type: 'wifi', ...(ssid !== undefined && { details: { ssid } }) };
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
  joinWifi(ssid: string, isInternetReachable = true): void {
    wifi = { ssid, isInternetReachable };
    tellAll();
  },
};

onReset(() => {
  wifi = null;
  cutOff(false);
});
