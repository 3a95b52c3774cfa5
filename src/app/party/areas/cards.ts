import { CardActionCommand } from '@/cards/actions/cardCommand';
import { BalanceWidget } from '@/cards/balance/balanceWidget';
import { resetPreloadState } from '@/cards/face/preloading';
import { resumePhotoUploads } from '@/cards/images/photoUploads';
import { LibraryNavigator } from '@/cards/library/LibraryNavigator';
import { followDeletionRequests } from '@/cards/list/behaviour/deletionRequests';
import { CardsNavigator } from '@/cards/list/CardsNavigator';
import { createCardMasterRepositoryService } from '@/cards/records/cardMasterRepository';
import { createCardRepositoryService } from '@/cards/records/cardRepository';
import { createCardMasterService } from '@/cards/services/cardMasterService';
import { createCardService } from '@/cards/services/cardService';
import { Events } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import type { Area } from './area';

export const cards = {
  services: {
    cardRepository: ({ eventEmitter }) => createCardRepositoryService(eventEmitter),
    cardMasterRepository: ({ eventEmitter }) => createCardMasterRepositoryService(eventEmitter),
    cardMasterService: (services) =>
      createCardMasterService(services.cardMasterRepository, services.cardRepository, services.eventEmitter),
    cardService: (services, { personId }) =>
      createCardService(
        services.cardRepository,
        services.cardMasterRepository,
        services.eventEmitter,
        services.remoteService,
        services.spotSessionManager,
        // A new or replaced database has no person yet, and the service keeps what it is given here.
        services.personService.getPersonId() || (personId ?? ''),
        services.cardMasterService,
      ),
  },
  begin: {
    ready: ({ eventEmitter, cardRepository }) =>
      eventEmitter.on(Events.CARD_IMAGE_URL_REFRESHED, ({ imageId, urls }) =>
        cardRepository.updateImagePresignedUrls(imageId, urls),
      ),
    beforeScreens: () => followDeletionRequests(),
    settled: () => resumePhotoUploads(),
  },
  forget: resetPreloadState,
  commands: { card: () => new CardActionCommand(getPartyServices) },
  widgets: { balance: () => BalanceWidget },
  tabs: { Wallet: () => CardsNavigator, Library: () => LibraryNavigator },
} satisfies Area;
