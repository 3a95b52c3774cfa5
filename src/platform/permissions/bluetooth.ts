import type { SystemPermissionStatus } from './types';

/** Only Android asks before an app talks to a device that is already paired. */
export const checkBluetooth = async (): Promise<SystemPermissionStatus> => 'granted';
export const requestBluetooth = checkBluetooth;
