import { openKeyValueStore } from '../keyValue';

const latest = openKeyValueStore('orvik-notification-presses');

/**
 * False for a press that was told before. The system keeps what it has started the screens with, and tells it again
 * when it draws them anew, for a larger font or out of the list of recent apps, also in another process.
 */
export function isNewPress(kind: 'own' | 'latest', press: string): boolean {
  if (latest.getString(kind) === press) return false;
  latest.set(kind, press);
  return true;
}
