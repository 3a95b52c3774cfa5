/**
 * Keeps the number on the app's icon: all that the person has not seen yet.
 *
 * Screens redraw it with every change of the records. Times pass without one, so it is counted
 * anew when the app leaves the foreground, which is when the icon is looked at.
 */
import { useEffect } from 'react';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { DatabaseManager } from '@/data/database/manager';
import { appState } from '@/platform/appState';
import { countUnseen, readUnseen, totalOf, useUnseen } from '@/widgets/unseen';

const log = logger('useAppBadgeSync');

/** Also without screens. */
export function countNow(otherwise: number): number {
  try {
    return totalOf(countUnseen(readUnseen(DatabaseManager.getInstance())));
  } catch {
    return otherwise;
  }
}

function showOnIcon(count: number): void {
  getPartyServices()
    .notificationManager.setBadgeCount(count)
    .catch((cause: unknown) => log.debug('Badge not set', {}, cause));
}

/** Lives beside the screens as long as the person is signed in. */
export function AppBadge(): null {
  const count = totalOf(countUnseen(useUnseen()));
  useEffect(() => showOnIcon(count), [count]);
  useEffect(() => appState.watch((phase) => phase === 'background' && showOnIcon(countNow(count))), [count]);
  return null;
}
