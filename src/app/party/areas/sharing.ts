import { ContactService } from '@/sharing/contactService';
import { ShareWidget } from '@/sharing/shareWidget';
import { SharingService } from '@/sharing/sharingService';
import { showHistory } from '@/sharing/showHistory';
import { showShare } from '@/sharing/showShare';
import type { Area } from './area';

export const sharing = {
  services: {
    contactService: (services) => new ContactService(services.personService),
    sharingService: (services) =>
      new SharingService(
        services.cardRepository,
        services.cardMasterRepository,
        services.offerRepository,
        services.personService,
        services.eventEmitter,
        services.remoteService,
      ),
  },
  widgets: { share: () => ShareWidget },
  modals: { share: (request) => showShare(request), sharingHistory: (request) => showHistory(request) },
} satisfies Area;
