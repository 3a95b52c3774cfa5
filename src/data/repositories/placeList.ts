/** Lists of stores that a brand publishes for its card masters and regions; they arrive by synchronisation only. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { DatabaseManager } from '@/data/database/manager';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { type PlaceList, PlaceListModel } from '@/data/records/places/placeList';
import { ModelRepository } from '@/data/repositoryBase/modelRepository';
import type { Database, Stored } from '@/platform/database/types';

export class PlaceListRepositoryService extends ModelRepository<PlaceList> {
  constructor(database: Database, eventEmitter: EventBus) {
    super(database, PlaceListModel, 'PlaceListRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.PLACELIST_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.PLACELIST_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.PLACELIST_DELETED;
  }

  findByRegion(region: string): Promise<Stored<PlaceList>[]> {
    return this.safeExecute(() => [...this.records().filtered('ANY regions == $0', region)], 'findByRegion');
  }

  findByPlaceId(placeId: string): Promise<Stored<PlaceList>[]> {
    return this.safeExecute(() => [...this.records().filtered('ANY ids == $0', placeId)], 'findByPlaceId');
  }

  findByCardMasterId(masterId: string): Promise<Stored<PlaceList>[]> {
    return this.safeExecute(() => {
      const master = this.realm.objectForPrimaryKey<CardMaster>('CardMaster', masterId);
      return this.findByIds(master?.placeListIds ?? []);
    }, 'findByCardMasterId');
  }

  /** A region without lists of its own has all of them. */
  getFilteredByRegion(ids: readonly string[], region: string): Promise<Stored<PlaceList>[]> {
    return this.safeExecute(async () => {
      const lists = await this.findByIds(ids);
      const own = lists.filter(({ regions }) => regions.includes(region));
      return own.length > 0 ? own : lists;
    }, 'getFilteredByRegion');
  }

  listsToPlaceIds(lists: ReadonlyArray<Pick<PlaceList, 'ids'>>): string[] {
    return [...new Set(lists.flatMap(({ ids }) => [...ids]))];
  }
}

export function createPlaceListRepositoryService(
  eventEmitter: EventBus,
  database: Database = DatabaseManager.getInstance(),
): PlaceListRepositoryService {
  return new PlaceListRepositoryService(database, eventEmitter);
}

declare module '@/core/services' {
  interface PartyServices {
    placeListRepository: PlaceListRepositoryService;
  }
}
