import { EngageActionCommand } from '@/actions/commands/engage/engageCommand';
import { getPartyServices } from '@/core/services';
import { EngagementHost } from '@/engagement/engagementHost';
import { EngageService } from '@/engagement/engageService';
import { keepLooking } from '@/engagement/schedule';
import type { Area } from './area';

export const engagement = {
  services: { engageService: (services) => new EngageService(services) },
  begin: {
    beforeScreens: ({ engageService, routerService }) => {
      const host = new EngagementHost(engageService);
      const nothing = (): void => undefined;
      const release = routerService.registerOverlay('Engagement', nothing, () => host.withdraw());
      return () => {
        release();
        host.dispose();
      };
    },
    settled: ({ engageService }) => keepLooking(engageService),
    synced: async (services) => {
      await services.engageService.nextEngage('*', { includeCards: true });
    },
  },
  commands: { engage: () => new EngageActionCommand(getPartyServices) },
} satisfies Area;
