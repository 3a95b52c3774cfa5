/** Places that people keep for a card without stores: when to offer one, what it is called, and what is near. */

import { resolveAddress } from '@/core/addresses/addresses';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { isError } from '@/core/util/objects';
import { type Address, AddressType } from '@/data/records/person/contact';
import type { Person } from '@/data/records/person/person';
import { type Place, PlaceType } from '@/data/records/places/place';
import { type Coordinates, calculateDistance, type Position } from '@/location/types';
import { addDNDPosition, addPromptHistory, getPromptFatigueState, setRefuseTime } from '../offerMemory';
import { getPlaceCoords, measurePlaces, nearestFirst } from '../placeFacts';
import type { PlaceListService } from '../placeListService';
import type { PlaceRepositoryService } from '../placeRepository';
import { PLACE_CONSTANTS, PlaceError } from './placeErrors';

const EMITTER = 'PlaceService';
const log = logger(EMITTER);

const PROMPT_DELAY = 600_000;
// Metres.
const DND_RADIUS = 65;
const NEAREST = 65;
const CLOSE_BY_RADIUS = 200;
const GOOD_ACCURACY = 200;
/** Metres a second. */
const STATIONARY_SPEED = 20;

const { ERRORS } = PLACE_CONSTANTS;

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.PLACE_CUSTOM_CREATED]: { placeId: string; name: string; lat: number; lng: number; createdBy: string };
  }
}

export interface CustomPlaceSources {
  readonly placeRepository: Pick<PlaceRepositoryService, 'create' | 'findByCardId' | 'findById' | 'findNearbyPlaces'>;
  readonly personRepository: { getPerson(): Pick<Person, 'addressList'> | null };
  readonly placeListService: Pick<PlaceListService, 'getCardNearestPlace' | 'getPlacesForCard' | 'hasOfficialPlaces'>;
  readonly eventEmitter: EventBus;
}

interface Surroundings {
  readonly cardId: string;
  readonly position: Position | null | undefined;
  readonly hasOfficialPlaces?: boolean;
  /** The brand has issued the card. */
  readonly isCardManaged?: boolean;
  readonly isCurrentlyViewing?: boolean;
}

interface NewPlace {
  readonly cardId: string;
  readonly position: Position;
  readonly address?: Partial<Address>;
  readonly customName?: string;
}

const defaultName = (): string => translate('places.customPlace');
const isUnnamed = (name: string): boolean =>
  [defaultName(), translate('places.unnamedPlace'), 'unnamed'].some((label) => name.startsWith(label));

const isWithin = (radius: number, position: Coordinates, point: Coordinates | undefined): boolean =>
  point !== undefined && calculateDistance(position, point) <= radius;

const unique = <P extends Place>(places: readonly P[]): P[] =>
  [...new Map([...places].reverse().map((place) => [place.id, place])).values()].reverse();

const sortByDistance = <P extends Place>(places: readonly P[], position: Coordinates): P[] =>
  nearestFirst(measurePlaces(places, position)).map(({ place }) => place);

/** The name that most places there bear; of several the first. */
function findCommonName(places: ReadonlyArray<Pick<Place, 'name'>>): string | undefined {
  const counts = new Map<string, number>();
  for (const { name } of places) if (name) counts.set(name, (counts.get(name) ?? 0) + 1);
  const names = [...counts.keys()];
  let [choice, most]: [string | undefined, number] = [undefined, 0];
  for (const [name, count] of counts) {
    if (count > most && (!isUnnamed(name) || name === names.at(-1))) [choice, most] = [name, count];
  }
  return choice;
}

export class CustomPlaces {
  constructor(protected readonly sources: CustomPlaceSources) {}

  /** Whether to offer a place of one's own here. Whoever stands at a known place, passes by or has said no is left alone. */
  async shouldPromptForCustomPlace(surroundings: Surroundings): Promise<boolean> {
    const { cardId, position, hasOfficialPlaces, isCardManaged, isCurrentlyViewing = true } = surroundings;
    if (!position || !cardId || !isCurrentlyViewing || isCardManaged || hasOfficialPlaces) return false;
    const { accuracy, speed } = position;
    if ((accuracy ?? 0) >= GOOD_ACCURACY || (speed ?? 0) >= STATIONARY_SPEED) return false;
    try {
      const { lastRefuseTime, dndPositions } = getPromptFatigueState();
      if (Date.now() - lastRefuseTime < PROMPT_DELAY || this.isInDNDRadius(position, dndPositions)) return false;
      if (this.isAtPersonalPlace(position)) return false;
      const { placeListService } = this.sources;
      if (await placeListService.hasOfficialPlaces(cardId)) return false;
      const nearest = await placeListService.getCardNearestPlace(cardId, position);
      const point = nearest && getPlaceCoords(nearest);
      if (point && calculateDistance(position, point) < CLOSE_BY_RADIUS) return false;
      return !(await this.hasNearbyCustomPlace(position, cardId));
    } catch (cause) {
      log.warn('Custom place prompt eligibility check failed', { cardId }, cause);
      return false;
    }
  }

  async canCreateCustomPlace(position: Position, cardId: string): Promise<boolean> {
    const own = await this.sources.placeRepository.findByCardId(cardId);
    return this.shouldPromptForCustomPlace({ position, cardId, hasOfficialPlaces: own.some(({ custom }) => !custom) });
  }

  async shouldSuppressCustomPlace(
    position: Position,
    cardId: string,
    settings: Pick<Surroundings, 'isCardManaged' | 'isCurrentlyViewing'> = {},
  ): Promise<boolean> {
    return !(await this.shouldPromptForCustomPlace({ ...settings, position, cardId }));
  }

  isInDNDRadius(position: Coordinates, dndPositions: readonly Coordinates[]): boolean {
    return dndPositions.some((spot) => isWithin(DND_RADIUS, position, spot));
  }

  /** At home or at work, say. */
  isAtPersonalPlace(position: Coordinates): boolean {
    const addresses = this.sources.personRepository.getPerson()?.addressList ?? [];
    return addresses.some(({ geo }) => isWithin(NEAREST, position, getPlaceCoords({ lat: null, lng: null, geo })));
  }

  async hasNearbyCustomPlace(position: Coordinates, cardId: string): Promise<boolean> {
    const nearby = await this.sources.placeRepository.findNearbyPlaces(position, CLOSE_BY_RADIUS);
    return nearby.some((place) => place.custom && place.cardId === cardId);
  }

  async createCustomPlace({ position, cardId, address, customName }: NewPlace): Promise<Place> {
    const { placeRepository, eventEmitter } = this.sources;
    const { lat, lng } = position;
    try {
      const around = await placeRepository.findNearbyPlaces(position, NEAREST);
      const name = customName ?? (await this.generateCustomPlaceName(cardId, around));
      if (around.some((place) => place.custom && place.cardId === cardId && place.name === name)) {
        throw new PlaceError('Custom place already exists at this location', ERRORS.DUPLICATE_PLACE);
      }
      const lines = address && resolveAddress(address);
      const { country, postCode } = address ?? {};
      const place = await placeRepository.create({
        name,
        type: PlaceType.CUSTOM,
        custom: true,
        visible: true,
        lat,
        lng,
        cardId,
        geo: { type: 'Point', coordinates: [lng, lat] },
        addressList: lines
          ? [
              {
                type: AddressType.STORE,
                formatted: lines.international,
                short: lines.short,
                country,
                postCode,
                valid: true,
              },
            ]
          : [],
      });
      addDNDPosition(position);
      eventEmitter.emit(Events.PLACE_CUSTOM_CREATED, { placeId: place.id, name, lat, lng, createdBy: cardId }, EMITTER);
      eventEmitter.emit(Events.PROXIMITY_DATA_CHANGED, {}, EMITTER);
      eventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'Place' }, EMITTER);
      log.info('Custom place created', { placeId: place.id, cardId });
      return place;
    } catch (cause) {
      if (cause instanceof PlaceError) throw cause;
      throw new PlaceError('Failed to create custom place', ERRORS.CREATION_FAILED, isError(cause) ? cause : undefined);
    }
  }

  /** What the places around are called, such as a mall; else a number of its own. */
  async generateCustomPlaceName(cardId: string, around: ReadonlyArray<Pick<Place, 'name'>>): Promise<string> {
    const common = findCommonName(around);
    if (common && !isUnnamed(common)) return common;
    try {
      const own = await this.sources.placeRepository.findByCardId(cardId);
      const unnamed = own.flatMap(({ custom, name }) => (custom && name && isUnnamed(name) ? name : []));
      const numbers = unnamed.map((name) => Number(name.split(' ').slice(1).at(-1)) || 1);
      return `${defaultName()} ${Math.max(0, ...numbers) + 1}`;
    } catch (cause) {
      log.warn('Generating sequential place name failed, using fallback', { cardId }, cause);
      return `${defaultName()} ${String(Date.now()).slice(-4)}`;
    }
  }

  refuseCustomPlaceCreation(position: Position): void {
    setRefuseTime(Date.now());
    addDNDPosition(position);
    addPromptHistory(position, 'refused');
    log.info('Custom place creation refused');
  }

  readonly getPromptFatigueState = getPromptFatigueState;
  readonly setRefuseTime = setRefuseTime;
  readonly addDNDPosition = addDNDPosition;
  readonly addPromptHistory = addPromptHistory;

  /**
   * The brand's and the person's own, nearest first; one that stands for a store of the brand takes its place. Of all
   * countries, for whoever looks for a place to go to: the lists of stores ask `findStores`, for one country.
   */
  async getPlacesWithPrecedence(position: Coordinates, cardId: string): Promise<Place[]> {
    const { placeRepository, placeListService } = this.sources;
    const own = await placeRepository.findByCardId(cardId);
    const replaced = new Set(own.map(({ officialId }) => officialId));
    const official = await placeListService.getPlacesForCard(cardId);
    return sortByDistance(unique([...official.filter(({ id }) => !replaced.has(id)), ...own]), position);
  }

  async findPlacesWithContext(
    position: Coordinates,
    cardId: string,
    { radius = CLOSE_BY_RADIUS, includeCustom = true, includeOfficial = true, sortByDistance: isSorted = true } = {},
  ): Promise<Place[]> {
    const { placeRepository, placeListService } = this.sources;
    const nearby = includeCustom ? await placeRepository.findNearbyPlaces(position, radius) : [];
    const official = includeOfficial ? await placeListService.getPlacesForCard(cardId) : [];
    const found = unique<Place>([
      ...nearby.filter((place) => place.custom && place.cardId === cardId),
      ...official.filter((place) => isWithin(radius, position, getPlaceCoords(place))),
    ]);
    return isSorted ? sortByDistance(found, position) : found;
  }

  async validatePlaceCreation({ name, lat, lng, cardId }: Partial<Pick<Place, 'name' | 'lat' | 'lng' | 'cardId'>>) {
    const position = typeof lat === 'number' && typeof lng === 'number' ? { lat, lng } : null;
    const errors = [
      ...(name?.trim() ? [] : ['Place name is required']),
      ...(position ? [] : ['Valid coordinates are required']),
      ...(cardId ? [] : ['Card ID is required']),
    ];
    const nearby = position ? await this.sources.placeRepository.findNearbyPlaces(position, CLOSE_BY_RADIUS) : [];
    const warnings = nearby.length > 0 ? ['There are existing places nearby'] : [];
    return { valid: errors.length === 0, errors, warnings };
  }
}
