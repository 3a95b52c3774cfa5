/** Up to when each model is synchronised, in milliseconds on the server's clock. */
import { cacheStorage } from '@/core/storage/stores';
import { syncCursorKey } from '@/data/database/syncCursors';
import type { SeedSourceHash } from '@/data/records/device/seedSourceHash';
import type { Database } from '@/platform/database/types';

/** Shipped with the app, so that their first synchronisation need not begin with the first record. */
const SEEDED_MODELS: ReadonlySet<string> = new Set(['CardMaster', 'Merchant']);

export class SyncCursors {
  /** Models that were reset while a run of theirs was under way. */
  private readonly restarted = new Set<string>();

  constructor(private readonly database: Database) {}

  /** 0 for a model that never was. */
  read(modelType: string): number {
    const stored = cacheStorage.getNumber(syncCursorKey(modelType)) ?? 0;
    return stored > 0 ? stored : this.newestInSeed(modelType);
  }

  store(modelType: string, value: number): void {
    cacheStorage.set(syncCursorKey(modelType), value);
  }

  reset(modelType: string): void {
    this.restarted.add(modelType);
    cacheStorage.delete(syncCursorKey(modelType));
  }

  /** Where a run begins. */
  begin(modelType: string): number {
    this.restarted.delete(modelType);
    return this.read(modelType);
  }

  /**
   * What a run from the beginning asks with. The server spares whoever asks with 0 the marks of deleted records. But
   * records can be here already, when a first run or a sign-out was cut short: what was deleted since would stay.
   */
  earliest(modelType: string): number {
    const isStored = this.database.schema.some(({ name }) => name === modelType);
    return isStored && this.database.objects(modelType).length > 0 ? 1 : 0;
  }

  /** What a run has reached counts only if nobody has asked for a new beginning since it began. */
  advance(modelType: string, value: number): void {
    if (!this.restarted.has(modelType)) this.store(modelType, value);
  }

  /** Records newer than the seed came with replies, and say nothing of the others that changed since. */
  private newestInSeed(modelType: string): number {
    if (!SEEDED_MODELS.has(modelType)) return 0;
    const seed = this.database.objectForPrimaryKey<SeedSourceHash>('SeedSourceHash', modelType);
    if (!seed) return 0;
    const [newest] = this.database
      .objects<{ modifiedAt: Date | null }>(modelType)
      .filtered('deletedAt == null && modifiedAt <= $0', seed.seededAt)
      .sorted('modifiedAt', true);
    return newest?.modifiedAt?.getTime() ?? 0;
  }
}
