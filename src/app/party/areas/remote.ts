import { AppLifecycleSyncCoordinator } from '@/remote/sync/lifecycle';
import { getSyncOrchestrator } from '@/remote/sync/models/models';
import type { Area } from './area';

export const remote = {
  services: {
    appLifecycleSyncCoordinator: (services) =>
      new AppLifecycleSyncCoordinator(
        getSyncOrchestrator(),
        services.actionService,
        services.appEventService,
        services.searchIndexService,
      ),
  },
  begin: {
    ready: ({ appLifecycleSyncCoordinator }) => {
      appLifecycleSyncCoordinator.initialize();
      return () => appLifecycleSyncCoordinator.cleanup();
    },
  },
} satisfies Area;

declare module '@/core/services' {
  interface PartyServices {
    appLifecycleSyncCoordinator: AppLifecycleSyncCoordinator;
  }
}
