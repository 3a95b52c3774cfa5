/**
 * No screen uses this yet: people are asked for permissions by `src/engagement/primers/primers.ts`.
 * All of the phone's permissions for a screen, with a summary and the ways to ask for them.
 */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatus, PermissionStatusUtils } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { useLater, useTask } from '@/core/util/useTask';
import { requestInTurn } from '@/data/hooks/permissions';
import { toPlainObject } from '@/data/records/base/stringified';
import type { Permission } from '@/data/records/device/permission';
import { PERMISSION_CONSTANTS, PermissionError } from '../../permissions/permissionRepository';

/** Without these the app loses much of its use. */
const CRITICAL: readonly string[] = [
  PermissionFeature.LOCATION,
  PermissionFeature.CAMERA,
  PermissionFeature.NOTIFICATIONS,
];

const isGranted = ({ status }: Permission): boolean => PermissionStatusUtils.isGranted(status);

const categorize = (permissions: readonly Permission[], lastUpdated: string | null) => ({
  permissions,
  criticalPermissions: permissions.filter(({ feature }) => CRITICAL.includes(feature)),
  grantedPermissions: permissions.filter(isGranted),
  deniedPermissions: permissions.filter(({ status }) => status === PermissionStatus.DENIED),
  unknownPermissions: permissions.filter(({ status }) => status === PermissionStatus.UNKNOWN),
  lastUpdated,
});
type PermissionData = ReturnType<typeof categorize>;

function summarize(data: PermissionData) {
  const { length: total } = data.permissions;
  const { length: granted } = data.grantedPermissions;
  const criticalMissing = data.criticalPermissions.filter((record) => !isGranted(record)).map(({ feature }) => feature);
  return {
    total,
    granted,
    denied: data.deniedPermissions.length,
    unknown: data.unknownPermissions.length,
    criticalMissing,
    hasAllCritical: criticalMissing.length === 0,
    grantedPercentage: total ? Math.round((granted / total) * 100) : 0,
  };
}

const NOTHING = categorize([], null);
const log = logger('useInstallationPermissions');

export function useInstallationPermissions() {
  const { isLoading, error, run, fail } = useTask(log);
  const [data, setData] = useState(NOTHING);

  const load = useCallback(
    () =>
      run('Failed to load permissions', async () => {
        const permissions = await getPartyServices().permissionRepository.refreshPermissions();
        setData(categorize(permissions.map(toPlainObject), new Date().toISOString()));
      }),
    [run],
  );
  const loadLater = useLater(load);

  const refreshPermissions = useCallback((): void => {
    emitSystemEvent(Events.PERMISSIONS_REFRESH_REQUESTED, { source: EventSource.USER });
    loadLater();
  }, [loadLater]);

  const requestPermission = useCallback(
    async (feature: PermissionFeature): Promise<PermissionStatus> => {
      try {
        const { permissionRepository } = getPartyServices();
        const granted = await permissionRepository.requestPermission(feature);
        const { status } = await permissionRepository.checkPermission(feature);
        emitSystemEvent(Events.PERMISSION_REQUESTED, { feature, granted, status });
        await load();
        return status;
      } catch (cause) {
        const isKnown = cause instanceof PermissionError;
        const isAway = isKnown && cause.code === PERMISSION_CONSTANTS.ERRORS.APP_BACKGROUNDED;
        const text = isAway ? 'Cannot request permissions while app is backgrounded' : undefined;
        fail(isKnown ? 'Permission error' : 'Failed to request permission', cause, text);
        return PermissionStatus.DENIED;
      }
    },
    [load, fail],
  );

  const actions = useMemo(() => {
    const checkPermission = (wanted: PermissionFeature) =>
      data.permissions.find(({ feature }) => feature === wanted) ?? null;
    return {
      refreshPermissions,
      requestPermission,
      checkPermission,
      hasPermission: (feature: PermissionFeature): boolean => {
        const record = checkPermission(feature);
        return record !== null && isGranted(record);
      },
      getPermissionSummary: () => summarize(data),
      requestCriticalPermissions: () =>
        run('Failed to request critical permissions', async () => {
          const missing = data.criticalPermissions.filter((record) => !isGranted(record));
          await requestInTurn(missing, ({ feature }) => requestPermission(feature));
          emitSystemEvent(Events.PERMISSIONS_CRITICAL_REQUESTED, { requestedCount: missing.length });
        }),
    };
  }, [data, refreshPermissions, requestPermission, run]);

  useEffect(() => void load(), [load]);
  useEventSubscriptions(
    [
      { event: Events.PERMISSIONS_UPDATED, handler: load },
      { event: Events.PERMISSION_GRANTED, handler: load },
      { event: Events.PERMISSION_DENIED, handler: load },
      { event: Events.INSTALLATION_INITIALIZED, handler: load },
      { event: Events.APP_FOREGROUND, handler: refreshPermissions },
    ],
    [load, refreshPermissions],
  );

  const summary = useMemo(() => summarize(data), [data]);
  return { data, summary, actions, isLoading, error };
}
