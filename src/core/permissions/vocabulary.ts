import type { SystemPermission, SystemPermissionStatus } from '@/platform/permissions/types';

export const PermissionStatus = {
  /** The device has no such feature. */
  UNAVAILABLE: 'unavailable',
  /** Never asked, or no readable answer. */
  UNKNOWN: 'unknown',
  /** Refused, may be asked again. */
  DENIED: 'denied',
  /** Refused for good: only the system settings can change it. */
  BLOCKED: 'blocked',
  LIMITED: 'limited',
  ALLOWED: 'allowed',
} as const;
export type PermissionStatus = (typeof PermissionStatus)[keyof typeof PermissionStatus];

export const PermissionFeature = {
  CAMERA: 'camera',
  PHOTOS: 'photos',
  CONTACTS: 'contacts',
  CALENDAR: 'calendar',
  LOCATION: 'location',
  BIOMETRICS: 'biometrics',
  NOTIFICATIONS: 'notifications',
  BACKGROUND_FETCH: 'backgroundfetch',
  CELLULAR_DATA: 'cellulardata',
  BLUETOOTH: 'bluetooth',
  NFC: 'nfc',
} as const;
export type PermissionFeature = (typeof PermissionFeature)[keyof typeof PermissionFeature];

export const PERMISSION_FEATURES: readonly PermissionFeature[] = Object.values(PermissionFeature);

/** The only ones refreshed at every signed-in start; a first launch refreshes all. */
export const CRITICAL_PERMISSIONS: readonly PermissionFeature[] = [
  PermissionFeature.NOTIFICATIONS,
  PermissionFeature.BIOMETRICS,
];

/**
 * What the runtime permission service is asked for a feature. Notifications have a check and a
 * request of their own there; null needs no permission and counts as allowed.
 */
export const PLATFORM_PERMISSION_MAP: Readonly<
  Record<PermissionFeature, SystemPermission | typeof PermissionFeature.NOTIFICATIONS | null>
> = {
  camera: 'camera',
  // Pictures come through the system's own picker, which needs no permission.
  photos: null,
  contacts: 'contacts',
  calendar: 'calendar',
  location: 'locationWhenInUse',
  biometrics: null,
  notifications: PermissionFeature.NOTIFICATIONS,
  backgroundfetch: null,
  cellulardata: null,
  bluetooth: 'bluetooth',
  nfc: null,
};

export const NATIVE_STATUS_MAP: Readonly<Record<SystemPermissionStatus, PermissionStatus>> = {
  unavailable: PermissionStatus.UNAVAILABLE,
  denied: PermissionStatus.DENIED,
  blocked: PermissionStatus.BLOCKED,
  granted: PermissionStatus.ALLOWED,
  limited: PermissionStatus.LIMITED,
};

export const UserRole = {
  CUSTOMER: 'customer',
  PREMIUM_CUSTOMER: 'premium_customer',
  VIP_CUSTOMER: 'vip_customer',
  STAFF: 'staff',
  MANAGER: 'manager',
  ADMINISTRATOR: 'administrator',
  SYSTEM_ADMIN: 'system_admin',
  MERCHANT_ADMIN: 'merchant_admin',
  BRAND_MANAGER: 'brand_manager',
} as const;
export type UserRole = (typeof UserRole)[keyof typeof UserRole];

/** Texts and colours of the debug screens. */
const DISPLAY = new Map<string, { text: string; color: string }>([
  [PermissionStatus.ALLOWED, { text: 'Granted', color: '#4CAF50' }],
  [PermissionStatus.LIMITED, { text: 'Limited', color: '#4CAF50' }],
  [PermissionStatus.DENIED, { text: 'Denied', color: '#F44336' }],
  [PermissionStatus.BLOCKED, { text: 'Blocked', color: '#F44336' }],
  [PermissionStatus.UNKNOWN, { text: 'Not Requested', color: '#FF9800' }],
  [PermissionStatus.UNAVAILABLE, { text: 'Unavailable', color: '#9E9E9E' }],
]);
const NO_STATUS = { text: 'Unknown', color: '#9E9E9E' };

const isGranted = (status: string): boolean =>
  status === PermissionStatus.ALLOWED || status === PermissionStatus.LIMITED;

export const PermissionStatusUtils = {
  isGranted,
  canRequest: (status: string): boolean => status === PermissionStatus.UNKNOWN || status === PermissionStatus.DENIED,
  isBlocked: (status: string): boolean => status === PermissionStatus.BLOCKED,
  fromBoolean(granted: boolean, asked = true): PermissionStatus {
    if (granted) return PermissionStatus.ALLOWED;
    return asked ? PermissionStatus.DENIED : PermissionStatus.UNKNOWN;
  },
  toBoolean: isGranted,
  getDisplayText: (status: string): string => (DISPLAY.get(status) ?? NO_STATUS).text,
  getStatusColor: (status: string): string => (DISPLAY.get(status) ?? NO_STATUS).color,
};

/** What is known of one feature's permission; times are ISO 8601 texts. */
interface PermissionRecord {
  feature: PermissionFeature;
  status: PermissionStatus;
  options: string[];
  grantedAt: string | null;
  revokedAt: string | null;
  lastChecked: string;
}

export const PermissionUtils = {
  create(feature: PermissionFeature, status: PermissionStatus, options: string[] = []): PermissionRecord {
    const now = new Date().toISOString();
    return {
      feature,
      status,
      options,
      grantedAt: isGranted(status) ? now : null,
      revokedAt: status === PermissionStatus.BLOCKED ? now : null,
      lastChecked: now,
    };
  },
  updateStatus<T extends PermissionRecord>(record: T, status: PermissionStatus): T {
    const now = new Date().toISOString();
    return {
      ...record,
      status,
      grantedAt: isGranted(status) ? now : record.grantedAt,
      revokedAt: status === PermissionStatus.BLOCKED ? now : null,
      lastChecked: now,
    };
  },
  isGranted: (record: Pick<PermissionRecord, 'status'>): boolean => isGranted(record.status),
};
