/** Invites the person to a brand's card that an action needs, or to finish joining. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translateEntity } from '@/core/i18n/translateEntity';
import { getText, type PlainObject } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import type { BrandStyleConfig } from '@/data/records/cards/brand';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, isManagedCard } from '@/data/records/cards/cardMaster';
import type { CardMasterImage } from '@/data/records/cards/cardMasterParts';
import { type LibraryScreen, toLibrary } from '../routes';

/** Opens the invitation, which grows into the registration form. */
export interface ZarboRequest {
  /** The card master's id as long as there is no card. */
  cardId: string;
  masterId: string;
  personId: string;
  brand: { name?: string; logoUrl?: string };
  brandStyle?: BrandStyleConfig;
  welcomeOffer?: { name: string; summary: string; imageUrl?: string };
  images?: CardMasterImage[];
  /** What the person wanted to do, for the statistics. */
  trigger: string;
  mode: 'add' | 'complete';
  options?: { through: PlainObject };
  cancelable: false;
  /** The brand's, for the statistics. */
  memberCount?: number;
  /** False leaves the person no choice but to join. */
  toAccept?: boolean;
  /** Who shared the card. */
  sharer?: { name: string; imageUrl?: string };
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.CARD_ZARBO_ACCEPT]: ZarboRequest;
    [Events.CARD_ZARBO_DECLINE]: { masterId: string };
    [Events.CARD_REGISTRATION_COMPLETE]: { cardId: string; masterId: string; durationMs?: number; trigger?: string };
  }
}

export interface Invitation {
  personId: string;
  trigger: string;
  through?: PlainObject;
}

const EMITTER = 'Actions';

function saleScreenOf(cardMaster: CardMaster): LibraryScreen | null {
  if (isManagedCard(cardMaster) && cardMaster.storedValue?.kind === 'giftcard') return 'GiftCardScreen';
  return cardMaster.features?.pay2Join ? 'CardJoinScreen' : null;
}

/** Whether a brand says what its card is good for. */
export function hasPreview(cardMaster: CardMaster): boolean {
  const { headline, highlights } = cardMaster.discover?.preview ?? {};
  return isManagedCard(cardMaster) && Boolean(headline || highlights?.length);
}

/** The screen that presents a card before the person joins or buys. */
export const previewScreenOf = (cardMaster: CardMaster): LibraryScreen | null =>
  saleScreenOf(cardMaster) ?? (hasPreview(cardMaster) ? 'CardJoinScreen' : null);

/** The brands' own cards that cost nothing are joined by the invitation. All others have a screen of theirs. */
const joinScreenOf = (cardMaster: CardMaster): LibraryScreen | null =>
  saleScreenOf(cardMaster) ?? (isManagedCard(cardMaster) ? null : 'CardAddScreen');

function describeOffer({ welcomeOffer }: CardMaster): ZarboRequest['welcomeOffer'] {
  if (!welcomeOffer) return undefined;
  return {
    name: translateEntity(welcomeOffer, 'name') ?? '',
    summary: translateEntity(welcomeOffer, 'description') ?? '',
    imageUrl: getText(welcomeOffer, 'images.0.url'),
  };
}

function describe(cardMaster: CardMaster, { personId, through }: Invitation) {
  const { id: masterId, name, brand } = cardMaster;
  const [logo] = brand?.logos ?? [];
  return {
    masterId,
    personId,
    brand: {
      name: brand?.short || brand?.long || name || undefined,
      logoUrl: logo?.front || logo?.standard || undefined,
    },
    brandStyle: toPlainObject(brand?.style) ?? undefined,
    welcomeOffer: describeOffer(cardMaster),
    options: through && { through },
    cancelable: false,
  } as const;
}

export function inviteToJoin(cardMaster: CardMaster, invitation: Invitation, eventEmitter: EventBus): void {
  const screen = joinScreenOf(cardMaster);
  if (screen) {
    eventEmitter.emit(Events.NAVIGATION_REQUESTED, toLibrary(screen, cardMaster.id), EMITTER);
    return;
  }
  const images = [...cardMaster.images].map(toPlainObject);
  const request: ZarboRequest = {
    ...describe(cardMaster, invitation),
    cardId: cardMaster.id,
    images: images.length > 0 ? images : undefined,
    trigger: `${invitation.trigger}_card_required`,
    mode: 'add',
  };
  eventEmitter.emit(Events.CARD_ZARBO_ACCEPT, request, EMITTER);
}

export function inviteToRegister(
  { id: cardId }: Card,
  cardMaster: CardMaster,
  invitation: Invitation,
  eventEmitter: EventBus,
): void {
  const request: ZarboRequest = {
    ...describe(cardMaster, invitation),
    cardId,
    trigger: `${invitation.trigger}_card_registration_incomplete`,
    mode: 'complete',
  };
  eventEmitter.emit(Events.CARD_ZARBO_ACCEPT, request, EMITTER);
}
