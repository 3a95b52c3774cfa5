import { page } from '../../navigation/routeOptions';
import type { Area } from './area';

type Dashboard = typeof import('@/debug/DebugDashboard');

/**
 * The dashboard shows tokens and opens encrypted stores, so builds for people must not even have its code. The
 * bundle drops it only behind this condition as it is spelled here, and only when no import statement names it.
 */
const routes: Area['routes'] =
  process.env.EXPO_PUBLIC_ENV && process.env.EXPO_PUBLIC_ENV !== 'prod'
    ? {
        DebugDashboard: {
          screen: () => (require('@/debug/DebugDashboard') as Dashboard).DebugDashboard,
          options: () => page('slide_from_right'),
        },
      }
    : {};

export const debug = { routes } satisfies Area;
