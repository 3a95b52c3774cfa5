import { globalEventEmitter } from '@/core/events/bus';
import type { ShellTools } from '@/debug/shell';
import { getBackgroundTaskStatus } from '../../background/tasks';
import { page } from '../../navigation/routeOptions';
import {
  isMigrationCompleted,
  isV6AuthMigrationCompleted,
  resetMigrationFlag,
  resetV6AuthMigrationFlag,
} from '../../upgrade/previousGeneration';
import { getVersionTracker } from '../../upgrade/versions';
import type { Area } from './area';

type Dashboard = typeof import('@/debug/DebugDashboard');
type Shell = typeof import('@/debug/shell');

const getShellTools = (): ShellTools => {
  const tracker = getVersionTracker(globalEventEmitter);
  return {
    getBackgroundStatus: getBackgroundTaskStatus,
    getVersions: () => ({
      'First launch': tracker.getFirstLaunchDate()?.toLocaleString(),
      'Database schema': tracker.getLastSchemaVersion(),
    }),
    takeovers: [
      { name: 'Former sign-in', isDone: isV6AuthMigrationCompleted, reset: resetV6AuthMigrationFlag },
      { name: 'Former payment methods', isDone: isMigrationCompleted, reset: resetMigrationFlag },
    ],
  };
};

/**
 * The dashboard shows tokens and opens encrypted stores, so builds for people must not even have its code. The
 * bundle drops it only behind this condition as it is spelled here, and only when no import statement names it.
 */
const routes: Area['routes'] =
  process.env.EXPO_PUBLIC_ENV && process.env.EXPO_PUBLIC_ENV !== 'prod'
    ? {
        DebugDashboard: {
          screen: () => {
            (require('@/debug/shell') as Shell).setShellTools(getShellTools());
            return (require('@/debug/DebugDashboard') as Dashboard).DebugDashboard;
          },
          options: () => page('slide_from_right'),
        },
      }
    : {};

export const debug = { routes } satisfies Area;
