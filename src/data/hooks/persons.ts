import { PermissionStatus, PermissionStatusUtils } from '@/core/permissions/vocabulary';
import type { Permission } from '@/data/records/device/permission';
import type { Person } from '@/data/records/person/person';
import type { Results, Stored } from '@/platform/database/types';
import { useCardMaster } from './cardMasters';
import { useRealmQuery, whereIn } from './live';
import { useRecords } from './recordHooks';

/** The one person of the device. */
export function useCurrentPerson(): Stored<Person> | null {
  return useRecords<Person>('Person')[0] ?? null;
}

export function usePermissions(): Results<Permission> {
  return useRecords<Permission>('Permission');
}

/** The stored record; permissions.ts has the hook that also asks. */
export function usePermission(feature?: string | null): Stored<Permission> | null {
  const features = feature ? [feature] : [];
  return useRealmQuery<Permission>('Permission', whereIn('feature', features), features)[0] ?? null;
}

export function useIsPermissionGranted(feature: string): boolean {
  return PermissionStatusUtils.isGranted(usePermission(feature)?.status ?? PermissionStatus.UNKNOWN);
}

/** The first picture of the card master's face. */
export function useCardMasterImage(masterId?: string | null): { uri: string } | null {
  const uri = useCardMaster(masterId)?.images[0]?.front;
  return uri ? { uri } : null;
}
