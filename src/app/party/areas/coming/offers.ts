import type { EventBus } from '@/core/events/bus';
import { type Offer, OfferModel } from '@/data/records/offers/offer';
import { type Anything, ComingRepository, nothing, refuse } from './refusals';

export class OfferRepository extends ComingRepository<Offer> {
  constructor(eventEmitter: EventBus) {
    super(OfferModel, eventEmitter);
  }

  readonly findActiveTickets = async (..._given: Anything): Promise<Offer[]> => [];
  readonly findValidDiscountOffers = async (..._given: Anything): Promise<Offer[]> => [];
}

export const offerService = {
  initialize: nothing,
  markOfferAsViewed: refuse,
  redeemOffer: refuse,
  markOffersAsNotified: refuse,
  cleanupOffers: nothing,
};

declare module '@/core/services' {
  interface PartyServices {
    offerRepository: OfferRepository;
    offerService: typeof offerService;
  }
}
