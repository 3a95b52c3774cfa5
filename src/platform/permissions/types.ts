/** One runtime permission of the system, in the app's own words. */
export type SystemPermission =
  'camera' | 'contacts' | 'calendar' | 'bluetooth' | 'locationWhenInUse' | 'locationCoarse';

export type SystemPermissionStatus = 'granted' | 'limited' | 'denied' | 'blocked' | 'unavailable';

export interface NotificationPermission {
  status: SystemPermissionStatus;
  settings: Record<string, boolean>;
}

export interface Permissions {
  check(permission: SystemPermission): Promise<SystemPermissionStatus>;
  request(permission: SystemPermission): Promise<SystemPermissionStatus>;
  checkNotifications(): Promise<NotificationPermission>;
  requestNotifications(kinds: ReadonlyArray<'alert' | 'badge' | 'sound'>): Promise<NotificationPermission>;
}
