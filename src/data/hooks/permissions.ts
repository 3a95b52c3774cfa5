/** A permission's live status together with the ways to ask for it. */
import { useCallback, useState } from 'react';
import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import {
  PERMISSION_FEATURES,
  type PermissionFeature,
  PermissionStatus,
  PermissionStatusUtils,
} from '@/core/permissions/vocabulary';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import { links } from '@/platform/links';
import { usePermission as usePermissionRecord, usePermissions } from './persons';

/** What the hooks ask of the signed-in mode's `permissionRepository`, which a higher floor builds. */
interface PermissionRequests {
  requestPermission(feature: PermissionFeature): Promise<boolean>;
  checkPermission(feature: PermissionFeature): Promise<{ status: string }>;
  refreshPermissions(features?: PermissionFeature[]): Promise<unknown>;
}

const log = logger('usePermission');
/** Two prompts of the system in a row need a pause, or the second is swallowed. */
const PAUSE_MS = 500;

export async function requestInTurn<Feature>(
  features: readonly Feature[],
  request: (feature: Feature) => Promise<unknown> | undefined,
): Promise<void> {
  for (const [index, feature] of features.entries()) {
    if (index > 0) await delay(PAUSE_MS);
    await request(feature);
  }
}

function permissionRequests(): PermissionRequests | undefined {
  const services: { permissionRepository?: PermissionRequests } = hasPartyServices() ? getPartyServices() : {};
  return services.permissionRepository;
}

const isFeature = (feature: string): feature is PermissionFeature =>
  PERMISSION_FEATURES.some((known) => known === feature);

const readStatus = (status: string) => ({
  status,
  isGranted: PermissionStatusUtils.isGranted(status),
  isBlocked: PermissionStatusUtils.isBlocked(status),
  canRequest: PermissionStatusUtils.canRequest(status),
});

const openSettings = (): Promise<void> => links.openAppSettings();

export function usePermission(feature: PermissionFeature) {
  const [isLoading, setLoading] = useState(false);
  const status = usePermissionRecord(feature)?.status ?? PermissionStatus.UNKNOWN;

  const request = useCallback(async (): Promise<boolean> => {
    const requests = permissionRequests();
    if (!requests) {
      log.warn('request: Party services not available');
      return false;
    }
    setLoading(true);
    try {
      return await requests.requestPermission(feature);
    } finally {
      setLoading(false);
    }
  }, [feature]);

  const check = useCallback(async () => {
    const requests = permissionRequests();
    if (!requests) return { feature, ...readStatus(PermissionStatus.UNKNOWN) };
    setLoading(true);
    try {
      const found = await requests.checkPermission(feature);
      return { feature, ...readStatus(found.status) };
    } finally {
      setLoading(false);
    }
  }, [feature]);

  const refresh = useCallback(async (): Promise<void> => {
    await permissionRequests()?.refreshPermissions([feature]);
  }, [feature]);

  return { ...readStatus(status), isLoading, request, check, refresh, openSettings };
}

/** All stored permissions with their counts by what can be done about them. */
export function useAllPermissions() {
  const permissions = usePermissions();
  const count = (test: (status: string) => boolean): number => permissions.filter(({ status }) => test(status)).length;

  const refreshAll = useCallback(async (): Promise<void> => {
    const requests = permissionRequests();
    if (!requests) return;
    await requests.refreshPermissions();
    emitSystemEvent(Events.PERMISSIONS_UPDATED, {}, EventSource.SYSTEM, 'useAllPermissions');
  }, []);

  /** One prompt after the other, for every feature that may still be asked for. */
  const requestAll = useCallback(async (): Promise<void> => {
    const open = permissions.filter(({ status }) => PermissionStatusUtils.canRequest(status));
    const features = open.map(({ feature }) => feature).filter(isFeature);
    await requestInTurn(features, (feature) => permissionRequests()?.requestPermission(feature));
  }, [permissions]);

  return {
    permissions,
    grantedCount: count(PermissionStatusUtils.isGranted),
    blockedCount: count(PermissionStatusUtils.isBlocked),
    requestableCount: count(PermissionStatusUtils.canRequest),
    requestAll,
    refreshAll,
    openSettings,
  };
}
