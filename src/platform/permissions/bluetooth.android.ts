import { PermissionsAndroid, Platform } from 'react-native';
import type { Way } from './refusals';

const { BLUETOOTH_CONNECT } = PermissionsAndroid.PERMISSIONS;
const ANSWERS = { granted: 'granted', denied: 'denied', never_ask_again: 'blocked' } as const;

/** Android 11 and older give this permission with the installation. */
const isAskedFor = Number(Platform.Version) >= 31;

export const bluetooth: Way = {
  check: async () => (!isAskedFor || (await PermissionsAndroid.check(BLUETOOTH_CONNECT)) ? 'granted' : 'denied'),
  request: async () => (isAskedFor ? ANSWERS[await PermissionsAndroid.request(BLUETOOTH_CONNECT)] : 'granted'),
};
