/**
 * Keeps the stores of the person's brands complete. Lists name them, and each travels as a record
 * of its own, so that synchronisation by cursor alone leaves gaps: a list that a new card needs, a
 * store that a changed list names. Here they are found and fetched by id.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getSyncConfig } from '@/core/settings/baseSettings';
import type { PlainObject } from '@/core/util/objects';
import { oneAtATime } from '@/core/util/timing';
import { getRealmInstance } from '@/data/database/handle';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { PlaceList } from '@/data/records/places/placeList';
import type { Results } from '@/platform/database/types';
import type { SyncEngine } from '../engine/engine';
import { splitIntoBatches } from '../engine/pacing';
import type { SyncReply } from '../engine/transport';

export interface PlaceSyncSummary {
  placeListCount: number;
  /** Written, whichever way they came. */
  placeCount: number;
  placeUploadCount: number;
}

interface Fetched {
  count: number;
  isComplete: boolean;
}

const EMITTER = 'PlaceSyncCoordinator';
/**
 * Up to when the places of changed lists are here. The lists' own cursor does not tell: it also
 * moves in runs that fetch no places, and when that has failed.
 */
const PLACES_OF_LISTS = 'PlacesOfLists';
const log = logger(EMITTER);

const liveLists = (): Results<PlaceList> =>
  getRealmInstance().objects<PlaceList>('PlaceList').filtered('deletedAt == null');

const deletedLists = (ids: readonly string[]): Results<PlaceList> =>
  getRealmInstance().objects<PlaceList>('PlaceList').filtered('id IN $0 && deletedAt != null', ids);

const storedIds = (type: string, condition = 'TRUEPREDICATE'): Set<string> =>
  new Set(
    getRealmInstance()
      .objects<{ id: string }>(type)
      .filtered(condition)
      .map(({ id }) => id),
  );

const distinct = (ids: readonly string[]): string[] => [...new Set(ids)];

export class PlaceSyncCoordinator {
  /** Lists that the server has deleted: card masters may name them for ever. */
  private readonly goneLists = new Set<string>();

  constructor(private readonly engine: SyncEngine) {}

  async sync(): Promise<PlaceSyncSummary> {
    const { engine } = this;
    await this.fetchAll('PlaceList', missingLists());
    const since = engine.getLastSyncTimestamp(PLACES_OF_LISTS) || engine.getLastSyncTimestamp('PlaceList');
    const lists = await engine.sync('PlaceList');
    const until = engine.getLastSyncTimestamp('PlaceList');
    const places = await engine.sync('Place');

    const touched = liveLists().filtered('modifiedAt > $0', new Date(since));
    const refreshed = await this.fetchAll('Place', distinct(touched.flatMap(({ ids }) => [...ids])), {
      syncUntil: since,
    });
    if (refreshed.isComplete) engine.setLastSyncTimestamp(PLACES_OF_LISTS, until);
    const filled = await this.fetchAll('Place', missingPlaces());

    const fetchedCount = refreshed.count + filled.count;
    announce(lists.itemCount, fetchedCount);
    const { itemCount } = places;
    return { placeListCount: lists.itemCount, placeCount: itemCount + fetchedCount, placeUploadCount: itemCount };
  }

  /** Brings the stores of a card that has just come, without waiting for the next synchronisation. Counts the lists that were missing. */
  async fillGaps(): Promise<number> {
    const { length } = this.findGaps();
    await this.fill();
    return length;
  }

  private findGaps(): string[] {
    return missingLists().filter((id) => !this.goneLists.has(id));
  }

  private readonly fill = oneAtATime(async () => {
    const missing = this.findGaps();
    if (missing.length === 0) return;
    const lists = await this.fetchAll('PlaceList', missing);
    for (const { id } of deletedLists(missing)) this.goneLists.add(id);
    const places = await this.fetchAll('Place', missingPlaces());
    announce(lists.count, places.count);
  });

  /** In batches, a few of them at a time; counts the records written. */
  private async fetchAll(model: string, ids: readonly string[], options?: PlainObject): Promise<Fetched> {
    const { batchSize, concurrency } = getSyncConfig().place;
    const batches = splitIntoBatches(ids, batchSize);
    const fetched: Fetched = { count: 0, isComplete: true };
    const fetchNext = async (): Promise<void> => {
      for (let batch = batches.shift(); batch; batch = batches.shift()) {
        const { success, itemCount } = await this.engine.fetch(model, batch, options);
        fetched.count += itemCount;
        fetched.isComplete &&= success;
      }
    };
    await Promise.all(Array.from({ length: concurrency }, fetchNext));
    return fetched;
  }
}

function announce(listCount: number, placeCount: number): void {
  if (listCount > 0 || placeCount > 0) globalEventEmitter.emit(Events.PLACELIST_UPDATED, {}, EMITTER);
  if (placeCount > 0) globalEventEmitter.emit(Events.PROXIMITY_DATA_CHANGED, {}, EMITTER);
}

/** Of those that come by cursor, whoever has asked: another phone of the person may have added or deleted one. */
export const announcePlaces = ({ objects }: SyncReply): void => announce(0, objects.length);

/** Lists that the card masters of the person's cards name and the device lacks. */
function missingLists(): string[] {
  const database = getRealmInstance();
  const masterIds = database
    .objects<Card>('Card')
    .filtered('deletedAt == null')
    .map(({ masterId }) => masterId);
  const masters = database.objects<CardMaster>('CardMaster').filtered('id IN $0', distinct(masterIds));
  const stored = storedIds('PlaceList', 'deletedAt == null');
  const missing = distinct(masters.flatMap(({ placeListIds }) => [...placeListIds])).filter((id) => !stored.has(id));
  if (missing.length > 0) log.info(`Gap detected - fetching ${missing.length} missing PlaceLists`);
  return missing;
}

/** Places that a list names and the device never had; one that the person deleted stays deleted. */
function missingPlaces(): string[] {
  const stored = storedIds('Place');
  return distinct(liveLists().flatMap(({ ids }) => [...ids])).filter((id) => !stored.has(id));
}

const coordinators = new WeakMap<SyncEngine, PlaceSyncCoordinator>();

/** One for each engine, with which it ends. */
export function getPlaceSyncCoordinator(engine: SyncEngine): PlaceSyncCoordinator {
  const coordinator = coordinators.get(engine) ?? new PlaceSyncCoordinator(engine);
  coordinators.set(engine, coordinator);
  return coordinator;
}
