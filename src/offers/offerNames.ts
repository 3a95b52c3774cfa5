import { translate } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';

/** In the person's language, where the brand has it; nothing when it has no name at all. */
export const namedAs = (offer: Offer): string =>
  translateEntity(offer, 'name') || translateEntity(offer, 'title') || '';

export const offerName = (offer: Offer): string =>
  namedAs(offer) ||
  (offer.kind === OfferKind.TICKET ? translate('widgets.ticket', { count: 1 }) : translate('offer.fallbackTitle'));

export const termsOf = (offer: Offer): string => translateEntity(offer, 'terms') ?? '';
