/**
 * What a card's widgets and pages know of its situation: whose it is, and where the person is checked
 * in or at work with it. Kept for a moment, since a card that opens asks for it many times over.
 */
import { detachCard, detachCardMaster, detachPerson, detachPlace } from '@/actions/detach';
import { getPartyServices } from '@/core/services';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import type { Place } from '@/data/records/places/place';
import type { SpotSession } from '@/location/spots/types';
import type { WidgetContext } from '@/widgets/types';

const LIFETIME_MS = 2000;

interface ContextServices {
  personService: { getPerson(): Person | null; getPersonId(): string };
  cardRepository: { findById(id: string): Promise<Card | null> };
  cardMasterRepository: { findById(id: string): Promise<CardMaster | null> };
  placeRepository: { findById(id: string): Promise<Place | null> };
  cardService: { getCardACL(cardId: string): Promise<readonly string[]> };
  spotSessionManager: {
    getActiveSession(cardId: string): Promise<SpotSession | undefined>;
    getShiftSession(cardId: string): SpotSession | null;
  };
}

export interface AppletContextOptions {
  /** Records that the caller has at hand. */
  readonly card?: Card;
  readonly cardMaster?: CardMaster;
  /** For whoever has to see a change at once. */
  readonly fresh?: boolean;
}

const kept = new Map<string, { readonly context: WidgetContext; readonly builtAt: number }>();

export const clearAppletContextCache = (cardId: string): void => void kept.delete(cardId);

/** Null when the card or its brand is not here. */
export async function buildAppletContext(
  cardId: string,
  options: AppletContextOptions = {},
): Promise<WidgetContext | null> {
  const known = kept.get(cardId);
  const services: ContextServices = getPartyServices();
  const signedIn = services.personService.getPersonId();
  const isFresh = known !== undefined && Date.now() - known.builtAt < LIFETIME_MS;
  if (isFresh && !options.fresh && known.context.personId === (signedIn || known.context.personId))
    return known.context;

  const card = options.card ?? (await services.cardRepository.findById(cardId));
  const master =
    options.cardMaster ?? (card?.masterId ? await services.cardMasterRepository.findById(card.masterId) : null);
  const cardMaster = detachCardMaster(master);
  const plainCard = detachCard(card);
  if (!plainCard || !cardMaster) return null;

  const { spotSessionManager } = services;
  const [session, acl] = await Promise.all([
    spotSessionManager.getActiveSession(cardId),
    services.cardService.getCardACL(cardId),
  ]);
  const spot = session?.spot;
  const shift = spotSessionManager.getShiftSession(cardId)?.spot;
  const placeId = (spot ?? shift)?.placeId;
  const withMaster = { ...plainCard, master: cardMaster };
  const context: WidgetContext = {
    cardId,
    personId: signedIn || plainCard.personId,
    person: detachPerson(services.personService.getPerson()),
    card: withMaster,
    cardMaster,
    spot,
    shift,
    place: detachPlace(placeId ? await services.placeRepository.findById(placeId) : null),
    acl,
  };
  kept.set(cardId, { context, builtAt: Date.now() });
  return context;
}
