import { getBrandName } from '@/cards/cardNames';
import { translate } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import { toPlainObject } from '@/data/records/base/stringified';
import type { BrandStyleConfig } from '@/data/records/cards/brand';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import { voucherAmount } from '../worth';

export interface OfferPresentation {
  title?: string;
  message?: string;
  /** How many there are. */
  amount: number;
  image?: { source: string; value?: string };
  avatarImage?: string;
  avatarName: string;
  brandStyle?: BrandStyleConfig;
  issuedAt?: Date;
}

/** How an offer that came in introduces itself. */
export function presentOffer(offer: Offer, master: CardMaster | null, amount: number): OfferPresentation {
  const source = offer.images[0]?.url || undefined;
  return {
    title: translateEntity(offer, 'name') ?? undefined,
    message: translateEntity(offer, 'description') ?? undefined,
    amount,
    image: source ? { source, value: voucherAmount(offer) } : undefined,
    avatarImage: master?.brand?.logos[0]?.front || source,
    avatarName: master ? getBrandName(master) : (translateEntity(offer, 'name') ?? translate('card.one')),
    brandStyle: toPlainObject(master?.brand?.style) ?? undefined,
    issuedAt: offer.when?.issued ?? undefined,
  };
}
