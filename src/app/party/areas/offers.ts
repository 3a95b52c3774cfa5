import { Events } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import { OfferScreen } from '@/offers/OfferScreen';
import { OfferActionCommand } from '@/offers/offerCommand';
import { createOfferRepositoryService } from '@/offers/offerRepository';
import { createOfferService } from '@/offers/offerService';
import { OffersWidget, TicketsWidget } from '@/offers/offersWidget';
import { TicketScreen } from '@/offers/TicketScreen';
import { getScreenAheadId } from '@/shared/ui/navigation/screenAhead';
import { fetchPager } from '@/shared/ui/pager/Pager';
import { page } from '../../navigation/routeOptions';
import type { Area } from './area';

export const offers = {
  services: {
    offerRepository: ({ eventEmitter, cardRepository }) => createOfferRepositoryService(eventEmitter, cardRepository),
    offerService: (services) =>
      createOfferService(
        services.offerRepository,
        services.cardRepository,
        services.cardMasterRepository,
        services.eventEmitter,
        services.remoteService,
      ),
  },
  begin: { drawn: (services) => services.offerService.initialize(), settled: () => void fetchPager() },
  commands: { offer: () => new OfferActionCommand(getPartyServices) },
  widgets: { offer: () => OffersWidget, ticket: () => TicketsWidget },
  routes: {
    OfferDetail: {
      screen: () => OfferScreen,
      options: () => page('slide_from_bottom'),
      getId: getScreenAheadId,
      overCard: true,
      entity: { kinds: ['offer'], param: 'offerId', turnsBy: Events.OFFER_NAVIGATE },
      takes: ['offerId', 'cardId', 'mode', 'widgetKey'],
    },
    TicketDetail: {
      screen: () => TicketScreen,
      options: () => page('slide_from_bottom'),
      overCard: true,
      entity: { kinds: ['ticket'], param: 'ticketId', turnsBy: Events.TICKET_NAVIGATE },
      takes: ['ticketId', 'cardId', 'widgetKey'],
    },
  },
} satisfies Area;
