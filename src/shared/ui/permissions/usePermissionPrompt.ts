import { useEffect } from 'react';
import { logger } from '@/core/log/logger';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { usePermission } from '@/data/hooks/permissions';
import { appState } from '@/platform/appState';
import { openNfcSettings } from '@/settings/permissions/systemSettings';

const log = logger('PermissionPrompt');

/** For whatever asks for a permission: the person may come back from the system settings with another answer. */
export function usePermissionPrompt(feature: PermissionFeature) {
  const permission = usePermission(feature);
  const { refresh } = permission;
  useEffect(
    () =>
      appState.watch((phase) => {
        if (phase === 'active') refresh().catch((cause: unknown) => log.warn('refresh failed', {}, cause));
      }),
    [refresh],
  );
  return feature === PermissionFeature.NFC ? { ...permission, openSettings: openNfcSettings } : permission;
}
