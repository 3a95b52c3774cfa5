/**
 * Which stores a card has. Its card master names lists of places, each for some countries; where no
 * list serves the country, the brand's first region does, else one that the person likes to see.
 *
 * Every row of the wallet asks, so answers are kept for a while, and forgotten whenever one of the
 * records under them may have changed.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { isWithinActiveWindow } from '@/core/time/activeWindow';
import { getField, getValue } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { type Place, PlaceType } from '@/data/records/places/place';
import type { PlaceList } from '@/data/records/places/placeList';
import type { PlaceListRepositoryService } from '@/data/repositories/placeList';
import type { Coordinates } from '@/location/types';
import type { Stored } from '@/platform/database/types';
import { getSyncEngine } from '@/remote/sync/models/models';
import { getPlaceSyncCoordinator } from '@/remote/sync/models/places';
import type { UserSettingsRepositoryService } from '@/settings/user/userSettingsRepository';
import { findNearestPlace } from './placeFacts';
import type { PlaceRepositoryService } from './placeRepository';

const EMITTER = 'PlaceListService';
const CACHE_TTL = 300_000;
const log = logger(EMITTER);

const CHANGES = [
  Events.PLACELIST_CREATED,
  Events.PLACELIST_UPDATED,
  Events.PLACELIST_DELETED,
  Events.PLACE_CREATED,
  Events.PLACE_UPDATED,
  Events.PLACE_DELETED,
  Events.CARDMASTER_UPDATED,
] as const;
/** Records that come by synchronisation are announced by their model alone. */
const MODELS: ReadonlySet<string> = new Set(['CardMaster', 'PlaceList', 'Place']);

/** What a place must offer for each way to get an order; the others ask nothing of it. */
const CAPABILITIES: Readonly<Partial<Record<string, 'pickup' | 'deliver' | 'dinein'>>> = {
  pickup: 'pickup',
  store: 'pickup',
  vending: 'pickup',
  deliver: 'deliver',
  dinein: 'dinein',
};

const hasMachine = ({ external }: Place): boolean => Boolean(getValue(external, 'vending'));

const PICKUP_TYPES: Readonly<Partial<Record<string, (place: Place) => boolean>>> = {
  vending: (place) => hasMachine(place) || place.type === PlaceType.VENDING,
  store: (place) => !hasMachine(place),
};

const serving = (lists: readonly Stored<PlaceList>[], country: string | undefined): readonly Stored<PlaceList>[] =>
  lists.filter(({ regions }) => country && regions.includes(country));

interface Sources {
  readonly placeListRepository: Pick<
    PlaceListRepositoryService,
    'findByIds' | 'getFilteredByRegion' | 'listsToPlaceIds'
  >;
  readonly placeRepository: Pick<PlaceRepositoryService, 'findByIds'>;
  readonly cardRepository: { findById(id: string): Promise<Card | null> };
  readonly cardMasterRepository: { findById(id: string): Promise<CardMaster | null> };
  readonly userSettingsRepository: Pick<UserSettingsRepositoryService, 'getDiscoverRegions'>;
}

async function answered<Answer>(otherwise: Answer, warning: string, work: () => Promise<Answer>): Promise<Answer> {
  try {
    return await work();
  } catch (cause) {
    log.warn(warning, {}, cause);
    return otherwise;
  }
}

interface Known {
  readonly places: readonly Stored<Place>[];
  readonly until: number;
}

export class PlaceListService {
  private known = new Map<string, Known>();
  private lastCountry: string | undefined;
  private readonly releases: ReadonlyArray<() => void>;

  constructor(
    private readonly sources: Sources,
    private readonly bus: EventBus,
  ) {
    this.releases = [
      ...CHANGES.map((event) => bus.on<string>(event, this.forget)),
      bus.on(Events.SYNC_MODEL_COMPLETED, ({ models }) => {
        if (models.some((model) => MODELS.has(model))) this.forget();
      }),
      bus.on(Events.LOCATION_COUNTRY_CHANGED, this.followCountry),
      bus.on(Events.LOCATION_PERMISSION_GRANTED, this.fetchInBackground),
    ];
  }

  dispose(): void {
    for (const release of this.releases) release();
    this.forget();
  }

  /** The brand's stores that count now; of every country unless one is given. */
  getPlacesForCard(cardId: string, country?: string): Promise<Place[]> {
    return answered<Place[]>([], 'Getting Places for card failed', () => this.findPlaces(cardId, country));
  }

  getCardMaster(cardId: string): Promise<CardMaster | null> {
    return answered(null, 'Getting CardMaster for card failed', () => this.findMaster(cardId));
  }

  getPlaceListsForCard(cardId: string, country?: string): Promise<readonly Stored<PlaceList>[]> {
    return answered([], 'Getting PlaceLists for card failed', () => this.findLists(cardId, country));
  }

  /** Also of places that the phone doesn't have yet. */
  getPlaceIdsForCard(cardId: string, country?: string): Promise<string[]> {
    return answered([], 'Getting Place IDs for card failed', async () =>
      this.sources.placeListRepository.listsToPlaceIds(await this.findLists(cardId, country)),
    );
  }

  /** The lists that count where none serves the country. */
  getFallbackPlaceLists(
    placeListIds: readonly string[],
    masterId: string,
    defaultCountry?: string,
  ): Promise<readonly Stored<PlaceList>[]> {
    return answered([], 'Getting fallback PlaceLists failed', () =>
      this.findFallback(placeListIds, masterId, defaultCountry),
    );
  }

  getFilteredByRegion(placeListIds: readonly string[], region: string): Promise<Stored<PlaceList>[]> {
    return this.sources.placeListRepository.getFilteredByRegion(placeListIds, region);
  }

  async hasOfficialPlaces(cardId: string): Promise<boolean> {
    return (await this.getPlaceIdsForCard(cardId)).length > 0;
  }

  /** Over all countries. */
  async getCardNearestPlace(cardId: string, position: Coordinates | null | undefined): Promise<Place | null> {
    if (!position) return null;
    return findNearestPlace(await this.getPlacesForCard(cardId), position);
  }

  /** Whether an order can be had anywhere in a certain way, of the places that suit. Who can't find out is let through. */
  checkPlaceAvailability(
    cardId: string,
    cardMasterId: string,
    method: string,
    pickupType?: string,
    suits: (place: Place) => boolean = () => true,
  ): Promise<boolean> {
    return answered(true, 'Place availability check failed, assuming available', async () => {
      const places = (await this.findPlaces(cardId)).filter(suits);
      return (await this.filterPlacesForFulfillment(places, cardMasterId, method, pickupType)).length > 0;
    });
  }

  /** The places at which an order can be had in a certain way, as far as the card master allows them. */
  async filterPlacesForFulfillment<P extends Place>(
    places: readonly P[],
    cardMasterId: string,
    fulfillmentMethod: string,
    pickupType?: string,
  ): Promise<P[]> {
    try {
      const method = fulfillmentMethod.toLowerCase();
      const service = CAPABILITIES[method];
      const isOfType = PICKUP_TYPES[pickupType ?? ''];
      const able = places.filter(
        (place) => (!service || place[service]?.available === true) && (!isOfType || isOfType(place)),
      );
      const master = await this.sources.cardMasterRepository.findById(cardMasterId);
      if (!master) log.warn('The card master of a fulfillment is unknown', { cardMasterId });
      const isAllowed = readLimits(master, method);
      return able.filter(({ id }) => isAllowed(id));
    } catch (cause) {
      log.warn('Filtering places for fulfillment failed', { cardMasterId, fulfillmentMethod }, cause);
      return [...places];
    }
  }

  /** Fetches the lists that card masters name and the phone lacks, with their places. Answers how many were missing. */
  async fetchMissingPlaceLists(): Promise<number> {
    return getPlaceSyncCoordinator(getSyncEngine()).fillGaps();
  }

  private readonly fetchInBackground = (): void => {
    this.fetchMissingPlaceLists().catch((cause: unknown) => log.warn('PlaceList fetch failed', {}, cause));
  };

  private async findPlaces(cardId: string, country?: string): Promise<Stored<Place>[]> {
    const places = await this.readPlaces(cardId, country);
    return places.filter((place) => place.isValid() && !place.deletedAt && isWithinActiveWindow(place));
  }

  private async readPlaces(cardId: string, country: string | undefined): Promise<readonly Stored<Place>[]> {
    const key = `${cardId}-${country ?? 'all'}`;
    const { known } = this;
    const kept = known.get(key);
    if (kept && Date.now() < kept.until) return kept.places;

    const { placeListRepository, placeRepository } = this.sources;
    const lists = await this.findLists(cardId, country);
    const found = await placeRepository.findByIds(placeListRepository.listsToPlaceIds(lists));
    const places = found.filter(({ visible }) => visible !== false);
    // Kept in the map of its beginning, which nobody reads any more once something has changed. Places that
    // are still on their way show as soon as they are there.
    if (places.length > 0) known.set(key, { places, until: Date.now() + CACHE_TTL });
    return places;
  }

  private async findLists(cardId: string, country: string | undefined): Promise<readonly Stored<PlaceList>[]> {
    const master = await this.findMaster(cardId);
    if (!master) return [];
    const ids = [...master.placeListIds];
    const lists = await this.sources.placeListRepository.findByIds(ids);
    const here = country ? serving(lists, country) : lists;
    return here.length > 0 ? here : this.findFallback(ids, master.id);
  }

  private async findMaster(cardId: string): Promise<CardMaster | null> {
    const { cardRepository, cardMasterRepository } = this.sources;
    const card = await cardRepository.findById(cardId);
    return card?.masterId ? cardMasterRepository.findById(card.masterId) : null;
  }

  private async findFallback(
    ids: readonly string[],
    masterId: string,
    country?: string,
  ): Promise<readonly Stored<PlaceList>[]> {
    const { cardMasterRepository, placeListRepository, userSettingsRepository } = this.sources;
    const lists = await placeListRepository.findByIds([...ids]);
    const master = await cardMasterRepository.findById(masterId);
    if (lists.length === 0 || master?.options?.noDefaultPlaceList) return [];
    const first = lists.find(({ id }) => id === ids[0]);
    const atHome = serving(lists, country ?? first?.regions[0]);
    if (atHome.length > 0) return atHome;
    const regions = await userSettingsRepository.getDiscoverRegions();
    return regions.map((region) => serving(lists, region)).find(({ length }) => length > 0) ?? [];
  }

  private readonly forget = (): void => {
    this.known = new Map();
  };

  /** Other lists count from now on, also when none is missing and nothing can be fetched. */
  private readonly followCountry = ({ country }: { country?: string | null }): void => {
    if (country && country === this.lastCountry) return;
    this.lastCountry = country ?? undefined;
    this.forget();
    this.bus.emit(Events.PLACELIST_UPDATED, {}, EMITTER);
    this.bus.emit(Events.PROXIMITY_DATA_CHANGED, {}, EMITTER);
    this.fetchInBackground();
  };
}

/** A card master may name the only places for a way to order, and places to leave out. */
function readLimits(master: CardMaster | null, method: string): (placeId: string) => boolean {
  const limits = getField(master?.fulfillments, method, 'object');
  const [included, excluded] = ['include', 'excludePlaces'].map(
    (name) => new Set<unknown>(getField(limits, name, 'list')),
  );
  return (id) => (!included?.size || included.has(id)) && !excluded?.has(id);
}

export const createPlaceListService = (sources: Sources, eventEmitter: EventBus): PlaceListService =>
  new PlaceListService(sources, eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    placeListService: PlaceListService;
  }
}
