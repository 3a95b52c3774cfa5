/** Where a card stands just now, for its widgets and for the pages that they open. */
import { CARD_DETACH, CARD_MASTER_DETACH, detachPerson, detachPlace } from '@/actions/detach';
import { detachEntity } from '@/data/records/base/stringified';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import type { Place } from '@/data/records/places/place';
import type { SpotSession } from '@/location/spots/types';
import type { Stored } from '@/platform/database/types';
import type { WidgetContext } from './types';

export interface ContextServices {
  personService: { getPerson(): Stored<Person> | null };
  cardService: { getCardACL(cardId: string): Promise<readonly string[]> };
  spotSessionManager: {
    getActiveSession(cardId: string): Promise<SpotSession | undefined>;
    getShiftSession(cardId: string): SpotSession | null;
  };
  placeRepository: { findById(id: string): Promise<Place | null> };
}

export async function buildWidgetContext(
  card: Stored<Card>,
  cardMaster: Stored<CardMaster>,
  { personService, cardService, spotSessionManager, placeRepository }: ContextServices,
): Promise<WidgetContext | null> {
  // The records may be gone by the time that the others have answered.
  const master = detachEntity(cardMaster, CARD_MASTER_DETACH.stringifyObjects, CARD_MASTER_DETACH.nestedConfigs);
  const own = detachEntity(card, CARD_DETACH.stringifyObjects, CARD_DETACH.nestedConfigs);
  const person = personService.getPerson();
  if (!master || !own) return null;
  const cardId = own.id;
  const personId = person?.id ?? own.personId;
  const plainPerson = detachPerson(person);

  const shift = spotSessionManager.getShiftSession(cardId);
  const [session, acl] = await Promise.all([
    spotSessionManager.getActiveSession(cardId),
    cardService.getCardACL(cardId),
  ]);
  const placeId = session?.spot.placeId ?? shift?.spot.placeId;
  const place = placeId ? await placeRepository.findById(placeId) : null;
  return {
    cardId,
    personId,
    person: plainPerson,
    card: Object.assign(own, { master }),
    cardMaster: master,
    spot: session?.spot,
    shift: shift?.spot,
    place: detachPlace(place),
    acl,
  };
}
