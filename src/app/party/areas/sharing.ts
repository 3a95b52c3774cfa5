import { ContactService } from '@/sharing/contactService';
import { followAnswers } from '@/sharing/followAnswers';
import { createSharingRepositoryService } from '@/sharing/records/sharingRepository';
import { ShareWidget } from '@/sharing/shareWidget';
import { SharingService } from '@/sharing/sharingService';
import { showHistory } from '@/sharing/showHistory';
import { showShare } from '@/sharing/showShare';
import type { Area } from './area';

export const sharing = {
  services: {
    contactService: (services) => new ContactService(services),
    sharingRepository: ({ eventEmitter }) => createSharingRepositoryService(eventEmitter),
    sharingService: (services) => new SharingService(services),
  },
  begin: { drawn: (services) => followAnswers(services) },
  widgets: { share: () => ShareWidget },
  modals: { share: (request) => showShare(request), sharingHistory: (request) => showHistory(request) },
} satisfies Area;
