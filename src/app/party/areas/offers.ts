import { OffersWidget, TicketsWidget } from '@/offers/offersWidget';
import { page } from '../../navigation/routeOptions';
import type { Area } from './area';
import { OfferRepository, offerService } from './coming/offers';
import { ComingCommand } from './coming/refusals';

export const offers = {
  services: {
    offerRepository: ({ eventEmitter }) => new OfferRepository(eventEmitter),
    offerService: () => offerService,
  },
  begin: { drawn: (services) => services.offerService.initialize() },
  commands: { offer: (object) => new ComingCommand(object) },
  widgets: { offer: () => OffersWidget, ticket: () => TicketsWidget },
  routes: {
    OfferDetail: { options: () => page('slide_from_bottom') },
    TicketDetail: { options: () => page('slide_from_bottom') },
  },
} satisfies Area;
