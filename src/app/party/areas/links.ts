import { errMessage } from '@/core/errors/userMessage';
import { globalEventEmitter } from '@/core/events/bus';
import { Arrivals } from '@/links/arrivals';
import { LinkService } from '@/links/linkService';
import { createRouterService } from '@/links/routerService';
import { STRANGE_PAGE } from '@/links/routing/outsiders';
import { forgetFindings, SearchIndexService } from '@/links/searchIndex/service';
import { addressOf } from '@/platform/address';
import { followCode, scanAnything } from '@/scanning/scanAnything';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import { NotAvailableScreen } from '../../navigation/NotAvailableScreen';
import { page } from '../../navigation/routeOptions';
import type { Area } from './area';

export const links = {
  services: {
    routerService: ({ eventEmitter }) => createRouterService(eventEmitter),
    arrivals: (services) => new Arrivals(services),
    linkService: (services) =>
      new LinkService(services, {
        followCode: (url, asker) => followCode(url, asker),
        openScanner: () => scanAnything(),
        onCover: (tell) => ModalManager.onCover(tell),
        tellFailure: (cause) => showErrorToast(errMessage(cause)),
      }),
    searchIndexService: ({ eventEmitter }) => new SearchIndexService(eventEmitter),
  },
  begin: {
    // Requests that come before there is a navigator wait in it.
    beforeServices: () => void createRouterService(globalEventEmitter),
    beforeScreens: async ({ linkService, routerService }) => {
      const release = routerService.registerOverlay(STRANGE_PAGE, ({ url }) => {
        void showBrowser({ url: addressOf(String(url)), namedBy: 'anybody' });
      });
      const stop = await linkService.begin();
      return () => {
        release();
        stop();
      };
    },
    drawn: ({ searchIndexService }) => searchIndexService.begin(),
  },
  forget: () => forgetFindings(),
  routes: { NotAvailable: { screen: () => NotAvailableScreen, options: () => page('slide_from_right') } },
} satisfies Area;
