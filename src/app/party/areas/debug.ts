import { app } from '@/core/device/deviceFacts';
import { page } from '../../navigation/routeOptions';
import type { Area } from './area';

export const debug = {
  routes: { ...(!app.isProduction && { DebugDashboard: { options: () => page('slide_from_right') } }) },
} satisfies Area;
