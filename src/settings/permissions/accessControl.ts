/**
 * What the system lets this app do, and what a role may do in it. Only for what is shown: the
 * server decides about every request itself.
 */
import { useMemo } from 'react';
import { PermissionFeature, PermissionStatus, PermissionStatusUtils, UserRole } from '@/core/permissions/vocabulary';
import { usePermissions } from '@/data/hooks/persons';
import type { Permission } from '@/data/records/device/permission';

const ROLE_LEVELS: ReadonlyMap<string, number> = new Map([
  [UserRole.SYSTEM_ADMIN, 100],
  [UserRole.ADMINISTRATOR, 90],
  [UserRole.BRAND_MANAGER, 80],
  [UserRole.MERCHANT_ADMIN, 70],
  [UserRole.MANAGER, 60],
  [UserRole.STAFF, 50],
  [UserRole.VIP_CUSTOMER, 30],
  [UserRole.PREMIUM_CUSTOMER, 20],
  [UserRole.CUSTOMER, 10],
]);
const STAFF_LEVEL = 50;

const STAFF_WIDGETS = ['pos-terminal', 'inventory-scanner', 'customer-lookup', 'transaction-history'];
const MANAGER_WIDGETS = [...STAFF_WIDGETS, 'reports-dashboard', 'staff-management', 'promotion-manager'];
const ADMIN_WIDGETS = [...MANAGER_WIDGETS, 'admin-panel', 'system-settings', 'user-management', 'security-settings'];

const ROLE_WIDGETS: ReadonlyMap<string, readonly string[]> = new Map([
  [UserRole.SYSTEM_ADMIN, ADMIN_WIDGETS],
  [UserRole.ADMINISTRATOR, ADMIN_WIDGETS],
  [UserRole.MERCHANT_ADMIN, MANAGER_WIDGETS],
  [UserRole.MANAGER, MANAGER_WIDGETS],
  [UserRole.STAFF, STAFF_WIDGETS],
]);

/** The level that an action on an entity takes; others are refused. */
const ACTION_LEVELS: ReadonlyMap<string, number> = new Map([
  ['read', 0],
  ['write', STAFF_LEVEL],
  ['update', STAFF_LEVEL],
  ['delete', 60],
]);

export interface AccessRequest {
  role?: string;
  widget?: string;
  entity?: { type: string; id: string; action: string };
}

const levelOf = (role: string): number => ROLE_LEVELS.get(role) ?? 0;

export const hasRoleAccess = (role: string): boolean => levelOf(role) >= STAFF_LEVEL;

/** Without a role, the person is a customer. */
export const hasWidgetAccess = (widget: string, role: string = UserRole.CUSTOMER): boolean =>
  ROLE_WIDGETS.get(role)?.includes(widget) ?? false;

export const hasEntityAccess = (
  _type: string,
  _id: string,
  action: string,
  role: string = UserRole.CUSTOMER,
): boolean => levelOf(role) >= (ACTION_LEVELS.get(action) ?? Number.POSITIVE_INFINITY);

export function hasAccess({ role, widget, entity }: AccessRequest = {}): boolean {
  if (role && !hasRoleAccess(role)) return false;
  if (widget && !hasWidgetAccess(widget, role)) return false;
  return !entity || hasEntityAccess(entity.type, entity.id, entity.action, role);
}

type Status = Pick<Permission, 'feature' | 'status'>;

function readPermissions(permissions: readonly Status[]) {
  const statuses = permissions.map(({ status }) => status);
  const granted = new Set(
    permissions.filter(({ status }) => PermissionStatusUtils.isGranted(status)).map(({ feature }) => feature),
  );
  const count = (wanted: PermissionStatus): number => statuses.filter((status) => status === wanted).length;
  const grantedCount = statuses.filter(PermissionStatusUtils.isGranted).length;
  const hasPermission = (feature: PermissionFeature): boolean => granted.has(feature);
  return {
    hasPermission,
    hasAllPermissions: (features: readonly PermissionFeature[]): boolean => features.every(hasPermission),
    hasAnyPermission: (features: readonly PermissionFeature[]): boolean => features.some(hasPermission),
    getPermissionsSummary: () => ({
      total: permissions.length,
      granted: grantedCount,
      denied: count(PermissionStatus.DENIED),
      unknown: count(PermissionStatus.UNKNOWN),
      hasAllRequired: grantedCount > 0,
      hasAnyBlocked: count(PermissionStatus.BLOCKED) > 0,
    }),
    hasNotifications: hasPermission(PermissionFeature.NOTIFICATIONS),
    hasLocation: hasPermission(PermissionFeature.LOCATION),
    hasCamera: hasPermission(PermissionFeature.CAMERA),
    hasContacts: hasPermission(PermissionFeature.CONTACTS),
    hasCalendar: hasPermission(PermissionFeature.CALENDAR),
    hasPhotos: hasPermission(PermissionFeature.PHOTOS),
    hasBluetooth: hasPermission(PermissionFeature.BLUETOOTH),
    hasBiometrics: hasPermission(PermissionFeature.BIOMETRICS),
  };
}

/** Draws its component again whenever a stored permission changes. */
export function usePermissionACL() {
  const permissions = usePermissions();
  return useMemo(
    () => ({ ...readPermissions(permissions), hasRoleAccess, hasWidgetAccess, hasEntityAccess, hasAccess }),
    [permissions],
  );
}
