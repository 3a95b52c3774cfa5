/** Notifications for a screen: the number on the icon, whether the person allows them, and ways to change both. */
import { useCallback, useEffect, useState } from 'react';
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { useEventSubscriptions } from '@/core/events/hooks';
import { logger } from '@/core/log/logger';
import { PermissionStatusUtils } from '@/core/permissions/vocabulary';
import { getPartyServices } from '@/core/services';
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
  const [isLoading, setLoading] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const [hasPermission, setPermission] = useState(false);
  const [isRequestingPermission, setRequesting] = useState(false);

  const fail = useCallback((failure: string, cause: unknown): void => {
    log.warn(failure, {}, cause);
    setError(messageOr(cause, failure));
  }, []);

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

  /** Never fails: what went wrong stands in `error`. */
  const attempt = useCallback(
    async (failure: string, work: () => Promise<unknown>): Promise<void> => {
      setLoading(true);
      setError(null);
      try {
        await work();
      } catch (cause) {
        fail(failure, cause);
      }
      setLoading(false);
    },
    [fail],
  );

  const setBadgeCount = useCallback(
    (wanted: number) => {
      const count = Math.max(0, wanted);
      setCount(count);
      return attempt('Failed to set badge count', async () => {
        const manager = getManager();
        if (manager.isInitialized) await manager.setBadgeCount(count);
      });
    },
    [attempt],
  );
  const clearBadge = useCallback(() => setBadgeCount(0), [setBadgeCount]);

  const displayNotification = useCallback(
    (notification: NotificationRequest) =>
      attempt('Failed to display notification', () => requireManager().displayNotification(notification)),
    [attempt],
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
