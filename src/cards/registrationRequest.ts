/** The request to register a card of a brand: who asks, for which card, and what the form shows before it is loaded. */
import type { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import { toPlainObject } from '@/data/records/base/stringified';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { CardMasterImage } from '@/data/records/cards/cardMasterParts';
import type { CardRenderData } from './face/types';

interface WelcomeOfferSummary {
  summary: string;
  imageUrl?: string;
}

export interface CardRegistrationRequest {
  /** The card master's id as long as there is no card. */
  cardId: string;
  masterId: string;
  personId: string;
  /** "issued" for a card that the person has got already. */
  mode: 'add' | 'issued';
  brand: { name: string; logoUrl?: string };
  images?: CardMasterImage[];
  welcomeOffer?: WelcomeOfferSummary;
  /** Where the person asked, for the statistics. */
  trigger: string;
  cardData?: CardRenderData;
  /** The invitation unless given. */
  initialStage?: 'zarbo' | 'form';
}

type Given = Omit<CardRegistrationRequest, 'brand' | 'images'> & {
  cardMaster: Pick<CardMaster, 'name' | 'brand' | 'images'>;
};

/** Holds copies only: the form outlives changes of the card master. */
export function buildCardRegistrationRequest({ cardMaster, ...request }: Given): CardRegistrationRequest {
  const { name, brand, images } = cardMaster;
  const [logo] = brand?.logos ?? [];
  return {
    ...request,
    brand: {
      name: brand?.short || name || translate('card.one'),
      logoUrl: logo?.front || logo?.standard || undefined,
    },
    images: images.length > 0 ? [...images].map(toPlainObject) : undefined,
  };
}

/** Nothing for a brand that gives nothing, or doesn't say what. */
export function buildWelcomeOfferPayload(
  master: Pick<CardMaster, 'welcomeOffer'> | null | undefined,
): WelcomeOfferSummary | undefined {
  const offer = master?.welcomeOffer;
  const summary = translateEntity(offer, 'name');
  return summary ? { summary, imageUrl: offer?.images?.[0]?.url } : undefined;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.CARD_REGISTRATION_REQUESTED]: CardRegistrationRequest;
  }
}
