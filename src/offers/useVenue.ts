/** Where a ticket lets its holder in, and how long it takes to get there. */
import { useRecord } from '@/data/hooks/recordHooks';
import type { Offer } from '@/data/records/offers/offer';
import type { Place } from '@/data/records/places/place';
import type { TravelTime } from '@/location/caches';
import type { Coordinates } from '@/location/types';
import { getPlaceCoords } from '@/places/placeFacts';
import { usePlaceETA } from '@/places/usePlaceETA';
import { useKnownPosition } from '@/places/usePlaces';
import { useCountry } from '@/settings/installation/hooks/useCountry';
import { isUnused } from './lists/ticketStacks';
import { extractOfferLocation, placeIdOf } from './redemption/places';

const HOUR = 3_600_000;
/** Before the day of the event nobody sets out. */
const SOON_MS = 24 * HOUR;
/** In seconds. Whoever is farther away flies. */
const FAR = 6 * 3600;

interface Venue {
  readonly point?: Coordinates;
  /** The brand's own place, where it is one. */
  readonly place: Place | null;
}

/** As the ticket says it itself, else where the brand's place lies. */
export function useVenue(ticket: Offer | null | undefined): Venue {
  const place = useRecord<Place>('Place', ticket && placeIdOf(ticket), ['lat', 'lng', 'geo', 'addressList']);
  const own = ticket ? extractOfferLocation(ticket) : undefined;
  return { point: own ?? (place ? getPlaceCoords(place) : undefined), place };
}

const isSoon = ({ startTime }: Offer): boolean => startTime !== null && startTime.getTime() - Date.now() < SOON_MS;

/** From where the phone was last found: nobody is asked for that to see a ticket. */
export function useTicketEta(ticket: Offer | null | undefined): TravelTime | null {
  const { point, place } = useVenue(ticket);
  const isWanted = ticket && point && isUnused(ticket) && isSoon(ticket);
  const destination = isWanted ? { ...point, id: ticket.id, geo: null, addressList: place?.addressList ?? [] } : null;
  const { eta } = usePlaceETA({
    selectedPlace: destination,
    currentPosition: useKnownPosition(),
    currentCountry: useCountry(),
  });
  return eta && eta.duration < FAR ? eta : null;
}
