import type { Place } from '@/data/records/places/place';
import { calculateDistance, isValidPosition, type Position } from '@/location/types';
import { isOutsider } from '../../asker';
import type { CommandRun } from '../../command/baseCommand';
import { type CommandData, numberIn, textIn } from '../../command/data';
import { detachPlace } from '../../detach';
import type { LocationCommandServices } from './services';

const MOST_PLACES = 10;

interface NearPlace {
  place?: Place;
  /** Metres. */
  distance: number;
}

/** Brands' places, and the person's own for the card or for any card of the program. */
async function ownerTest(
  data: CommandData,
  { cardRepository }: LocationCommandServices,
): Promise<(place: Place) => boolean> {
  const cardId = textIn(data, 'cardId');
  const masterId = textIn(data, 'cardMasterId');
  if (!cardId && !masterId) return () => true;
  const cards = cardId ? [cardId] : (await cardRepository.findByMasterIds([masterId ?? ''])).map(({ id }) => id);
  return (place) => !place.cardId || cards.includes(place.cardId);
}

/** Those of others tell a brand's page which cards there are, and the person's own where they live. */
const findPlaces = (
  { command, context: { card } }: CommandRun,
  { placeListService, placeRepository }: LocationCommandServices,
): Promise<readonly Place[]> | readonly Place[] => {
  if (!isOutsider(command.context?.asker)) return placeRepository.find();
  return card ? placeListService.getPlacesForCard(card.id) : [];
};

/** Nearest first. */
export async function findNearestPlaces(
  position: Position,
  data: CommandData,
  run: CommandRun,
  services: LocationCommandServices,
): Promise<NearPlace[]> {
  const isOwned = await ownerTest(data, services);
  const radius = numberIn(data, 'radius') ?? Number.POSITIVE_INFINITY;
  const limit = numberIn(data, 'limit') ?? MOST_PLACES;
  return (await findPlaces(run, services))
    .filter(isOwned)
    .flatMap((place) => {
      const { lat, lng } = place;
      // Without coordinates a place lies nowhere, not at 0, 0.
      const point = { lat, lng };
      return isValidPosition(point) ? { place, distance: calculateDistance(position, point) } : [];
    })
    .filter(({ distance }) => distance <= radius)
    .sort((one, other) => one.distance - other.distance)
    .slice(0, limit)
    .map(({ place, distance }) => ({ place: detachPlace(place), distance }));
}
