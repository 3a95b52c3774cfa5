/**
 * No screen uses this yet: the number on the icon comes from `src/app/background/badge.ts`, and people are asked for
 * the permission by `src/engagement/primers/primers.ts`.
 * Notifications for a screen: the number on the icon, whether the person allows them, and ways to change both.
 */
import { useCallback, useEffect, useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { PermissionStatusUtils } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
import { useTask } from '@/core/util/useTask';
import type { NotificationRequest } from './providers/provider';

const log = logger('useNotifications');
const NOT_STARTED = 'Notification system not initialized';

const getManager = () => getPartyServices().notificationManager;

function requireManager() {
  const manager = getManager();
  if (!manager.isInitialized) throw new Error(NOT_STARTED);
  return manager;
}

const readPermission = async (): Promise<boolean> => {
  try {
    return PermissionStatusUtils.isGranted((await getManager().getPermissions()).status);
  } catch (cause) {
    log.warn('Failed to get current permission state', {}, cause);
    return false;
  }
};

export function useNotification() {
  const [badgeCount, setCount] = useState(0);
  const [isInitialized, setInitialized] = useState(false);
  const { isLoading, error, run, fail } = useTask(log);
  const [hasPermission, setPermission] = useState(false);
  const [isRequestingPermission, setRequesting] = useState(false);

  useEffect(() => {
    let isGone = false;
    const start = async () => {
      try {
        const manager = getManager();
        if (!manager.isInitialized) await manager.initialize();
        const count = await manager.getBadgeCount();
        const isGranted = await readPermission();
        if (isGone) return;
        setCount(count);
        setPermission(isGranted);
      } catch (cause) {
        if (!isGone) fail('Failed to initialize notifications', cause);
      }
      if (!isGone) setInitialized(true);
    };
    void start();
    return () => {
      isGone = true;
    };
  }, [fail]);

  const answered = (isGranted: boolean) => () => {
    setPermission(isGranted);
    setRequesting(false);
  };
  useEventSubscriptions([
    { event: Events.NOTIFICATION_BADGE_UPDATED, handler: ({ count = 0 }: { count?: number }) => setCount(count) },
    { event: Events.NOTIFICATION_PERMISSIONS_REQUESTING, handler: () => setRequesting(true) },
    { event: Events.NOTIFICATION_PERMISSIONS_GRANTED, handler: answered(true) },
    { event: Events.NOTIFICATION_PERMISSIONS_DENIED, handler: answered(false) },
  ]);

  const setBadgeCount = useCallback(
    (wanted: number) => {
      const count = Math.max(0, wanted);
      setCount(count);
      return run('Failed to set badge count', async () => {
        const manager = getManager();
        if (manager.isInitialized) await manager.setBadgeCount(count);
      });
    },
    [run],
  );
  const clearBadge = useCallback(() => setBadgeCount(0), [setBadgeCount]);

  const displayNotification = useCallback(
    (notification: NotificationRequest) =>
      run('Failed to display notification', async () => {
        await requireManager().displayNotification(notification);
      }),
    [run],
  );

  const requestPermission = useCallback(async (): Promise<boolean> => {
    try {
      return PermissionStatusUtils.isGranted((await requireManager().requestPermissions()).status);
    } catch (cause) {
      fail('Failed to request permissions', cause);
      setRequesting(false);
      return false;
    }
  }, [fail]);

  return {
    badgeCount,
    isInitialized,
    isLoading,
    error,
    hasPermission,
    isRequestingPermission,
    requestPermission,
    setBadgeCount,
    clearBadge,
    displayNotification,
  };
}
