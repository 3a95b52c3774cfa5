/** Places: the stores of brands, which come by synchronisation, and those that the person added to a card. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getField } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import type { Person } from '@/data/records/person/person';
import { type Place, PlaceModel } from '@/data/records/places/place';
import { ModelRepository, type OperationContext, type Values } from '@/data/repositoryBase/modelRepository';
import { type Coordinates, calculateDistance, toRadians } from '@/location/types';
import type { Database, Stored } from '@/platform/database/types';

const DEFAULT_RADIUS = 1000;
/** A little less than one has, so that the box never cuts off a place that the circle holds. */
const METRES_PER_DEGREE = 111_000;

export class PlaceRepositoryService extends ModelRepository<Place> {
  constructor(database: Database, eventEmitter: EventBus) {
    super(database, PlaceModel, 'PlaceRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.PLACE_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.PLACE_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.PLACE_DELETED;
  }

  protected override async beforeCreate(data: Values, context: OperationContext): Promise<Values> {
    const prepared = await super.beforeCreate(data, context);
    const owner = prepared.custom ? this.realm.objects<Person>('Person')[0]?.id : undefined;
    return { ...prepared, personId: prepared.personId ?? owner, tags: prepared.tags ?? {} };
  }

  /** The places that the person keeps for a card. */
  findByCardId(cardId: string): Promise<Stored<Place>[]> {
    return this.safeExecute(() => [...this.records().filtered('cardId == $0', cardId)], 'findByCardId');
  }

  /** Within so many metres, of every card, in no order. */
  findNearbyPlaces(position: Coordinates | null | undefined, radius = DEFAULT_RADIUS): Promise<Stored<Place>[]> {
    return this.safeExecute(() => {
      if (!Number.isFinite(position?.lat) || !Number.isFinite(position?.lng) || !position) return [];
      const { lat, lng } = position;
      const height = radius / METRES_PER_DEGREE;
      const width = height / Math.cos(toRadians(lat));
      return this.records()
        .filtered('lat >= $0 && lat <= $1', lat - height, lat + height)
        .filtered('lng >= $0 && lng <= $1', lng - width, lng + width)
        .filter((place) => calculateDistance(position, { lat: place.lat ?? 0, lng: place.lng ?? 0 }) <= radius);
    }, 'findNearbyPlaces');
  }

  /** The place in which a vending machine stands; of several the one that was changed last. */
  findByMachineId(machineId: string): Promise<Stored<Place> | null> {
    return this.safeExecute(() => {
      const candidates = this.records()
        .filtered('_external CONTAINS $0', machineId)
        .sorted([
          ['modifiedAt', true],
          ['createdAt', true],
        ]);
      const isThere = (place: Stored<Place>): boolean => {
        this.setupStringifyObjectsWrappers(place);
        const vending = getField(place.external, 'vending', 'object');
        return vending?.machineId === machineId || (getField(vending, 'machineIds', 'list') ?? []).includes(machineId);
      };
      return candidates.find(isThere) ?? null;
    }, 'findByMachineId');
  }
}

export function createPlaceRepositoryService(
  eventEmitter: EventBus,
  database: Database = DatabaseManager.getInstance(),
): PlaceRepositoryService {
  return new PlaceRepositoryService(database, eventEmitter);
}

declare module '@/core/services' {
  interface PartyServices {
    placeRepository: PlaceRepositoryService;
  }
}
