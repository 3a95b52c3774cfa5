/** Offers that came in, as the pop-up presents them that tells the person. */
import { ActionObject, EngageAction } from '@/actions/vocabulary';
import { translate } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import { truncate } from '@/core/util/text';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';

interface Announced {
  object: typeof ActionObject.OFFER;
  ids: string[];
  cardId: string;
}

interface OfferPopUp extends Announced {
  masterId: string;
  title: string;
  message: string;
  avatarImage?: string;
  avatarName: string;
  options: {
    imageFront?: string;
    imageSource?: string;
    imagePreview?: string;
    title: string;
    description?: string;
    value?: number;
    sharer?: Offer['sharer'];
  };
}

export type OfferEngagement =
  | { action: typeof EngageAction.TICKET; engageId: string; data: Announced }
  | { action: typeof EngageAction.ZARBO; engageId: string; issuedAt?: Date; data: OfferPopUp };

/** The offers of a card that are announced together with the first one: all tickets, or all of its kind. */
export function announcedWith(first: Offer, offers: readonly Offer[]): Offer[] {
  const isTicket = first.kind === OfferKind.TICKET;
  return offers.filter(({ kind, masterId }) => (isTicket ? kind === OfferKind.TICKET : masterId === first.masterId));
}

function messageOf({ sharer, shortName, name, title, description }: Offer, avatarName: string): string {
  if (sharer?.name) return translate('engagement.zarbo.sharedOffer', { name: sharer.name });
  return (
    shortName || name || title || truncate(description ?? '') || translate('engagement.zarbo.atBrand', { avatarName })
  );
}

export function describeEngagement(
  offer: Offer,
  announced: readonly Offer[],
  cardId: string,
  master?: CardMaster | null,
): OfferEngagement {
  const { id: engageId, masterId, discount, sharer, when } = offer;
  const about: Announced = { object: ActionObject.OFFER, ids: announced.map(({ id }) => id), cardId };
  if (offer.kind === OfferKind.TICKET) return { action: EngageAction.TICKET, engageId, data: about };

  const { brand, name } = master ?? {};
  const avatarName = brand?.short ?? brand?.long ?? name ?? offer.brand ?? translateEntity(offer, 'name') ?? '';
  const image = offer.images[0]?.url || undefined;
  const title = translate('engagement.dialogs.specialOffer', { count: 1 });
  return {
    action: EngageAction.ZARBO,
    engageId,
    issuedAt: when?.issued ?? undefined,
    data: {
      ...about,
      masterId,
      title,
      message: messageOf(offer, avatarName),
      avatarImage: brand?.logos[0]?.front || undefined,
      avatarName,
      options: {
        imageFront: image,
        imageSource: image,
        imagePreview: image,
        title,
        description: translateEntity(offer, 'description') ?? undefined,
        value: discount?.value ?? undefined,
        sharer: sharer ?? undefined,
      },
    },
  };
}
