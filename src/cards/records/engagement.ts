/** A card that a brand has sent, as the pop-up presents it that asks the person to take it. */
import { ActionObject, EngageAction } from '@/actions/vocabulary';
import { translateEntity } from '@/core/i18n/translateEntity';
import { type Card, stepAt } from '@/data/records/cards/card';
import { type CardMaster, isManagedCard, StepType } from '@/data/records/cards/cardMaster';

interface Invitation {
  name?: string;
  imageFront?: string;
  imageSource?: string;
  imageWidth?: number;
  imageHeight?: number;
  primaryColor?: string;
  initials?: string;
  step: StepType;
  welcomeOffer?: { name: string; summary: string; imageUrl?: string };
  memberCount?: number;
  managed: boolean;
  toAccept: boolean;
  sharer?: { name: string; imageUrl?: string; mode?: string };
}

export interface CardEngagement {
  action: typeof EngageAction.ZARBO;
  engageId: string;
  cardId: string;
  data: {
    object: typeof ActionObject.CARD;
    ids: string[];
    cardId: string;
    masterId: string;
    options: Invitation;
  };
}

function pictureOf({ cardImage }: Card, { images }: CardMaster) {
  const picture = cardImage?.front ? cardImage : images[0];
  const front = picture?.front || undefined;
  return {
    imageFront: front,
    imageSource: front,
    imageWidth: picture?.width ?? undefined,
    imageHeight: picture?.height ?? undefined,
  };
}

export function describeEngagement(card: Card, master: CardMaster): CardEngagement {
  const { id, masterId, flow, welcomeOffer: offer, sharer } = card;
  // A flow that doesn't say where it stands is taken for finished.
  const step = typeof flow?.at === 'number' ? stepAt(flow) : undefined;
  const options: Invitation = {
    name: master.name ?? undefined,
    ...pictureOf(card, master),
    primaryColor: master.brand?.color ?? undefined,
    initials: master.brand?.short?.slice(0, 2).toUpperCase(),
    step: step ?? StepType.DONE,
    welcomeOffer: offer
      ? {
          name: translateEntity(offer, 'name') ?? '',
          summary: translateEntity(offer, 'description') ?? '',
          imageUrl: offer.images?.[0]?.url,
        }
      : undefined,
    memberCount: master.userCount ?? undefined,
    managed: isManagedCard(master),
    // What a friend gives can always be left for later.
    toAccept: master.options?.toAccept === true || Boolean(sharer?.name),
    sharer: sharer?.name
      ? { name: sharer.name, imageUrl: sharer.imageUrl ?? undefined, mode: sharer.mode ?? undefined }
      : undefined,
  };
  return {
    action: EngageAction.ZARBO,
    engageId: id,
    cardId: id,
    data: { object: ActionObject.CARD, ids: [id], cardId: id, masterId, options },
  };
}
