import { getText, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { SpotSessionManager } from '@/location/spots/sessions';
import type { CheckinMethodType } from '@/location/spots/types';

export interface Arrivals extends Pick<SpotSessionManager, 'checkIn'> {
  getActiveSessionsByCard(cardId: string): Promise<ReadonlyArray<{ readonly spot: { readonly placeId?: string } }>>;
}

/**
 * Checks a card in where an event is, and answers why that was refused. Whoever is there already stays where
 * they are: a new check-in would take the table out of their bag.
 */
export async function arriveAt(
  spot: PlainObject,
  { id: cardId, masterId }: Pick<Card, 'id' | 'masterId'>,
  method: CheckinMethodType,
  arrivals: Arrivals,
): Promise<string | null> {
  const placeId = getText(spot, 'placeId');
  const present = await arrivals.getActiveSessionsByCard(cardId);
  if (placeId && present.some((session) => session.spot.placeId === placeId)) return null;
  // By its program the card's widgets know that the person is there.
  const options = {
    cardId,
    fulfillments: [],
    // The ticket lets them in, whosever the venue is.
    admittedMasterIds: [masterId],
    sessionOptions: { cardMasterIds: [masterId] },
  };
  const { success, errors } = await arrivals.checkIn(spot, options, method);
  return success ? null : (errors[0]?.message ?? 'refused');
}
