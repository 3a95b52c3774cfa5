import { globalEventEmitter } from '@/core/events/bus';
import { createRouterService } from '@/links/routerService';
import { page } from '../../navigation/routeOptions';
import type { Area } from './area';

export const links = {
  services: { routerService: ({ eventEmitter }) => createRouterService(eventEmitter) },
  begin: {
    // Requests that come before there is a navigator wait in it.
    beforeServices: () => void createRouterService(globalEventEmitter),
  },
  routes: { NotAvailable: { options: () => page('slide_from_right') } },
} satisfies Area;
