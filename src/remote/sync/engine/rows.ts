/**
 * Writes the rows of a sync reply into the database.
 *
 * What the device changed and has not uploaded yet wins over the server's value, field by field.
 * The rows go in small transactions with pauses between them, so that screens stay responsive.
 * The cursor moves only when all of them are written, so a run that is cut short is made again.
 */
import { type AppError, toAppError } from '@/core/errors/appError';
import { messageOf } from '@/core/errors/caught';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { isError } from '@/core/util/objects';
import { capitalizeModelName, getModelClass } from '@/data/database/models';
import { toStoredRow } from '@/data/database/schemas';
import { replacingLinks } from '@/data/records/base/links';
import { DELETED_MARKER, joinedDeltas, type Row, withoutLocalChanges } from '@/data/records/base/rows';
import { clock } from '@/platform/clock';
import type { Database } from '@/platform/database/types';
import { takeOverTwins } from '../models/twins';
import { type RowId, withoutCredentials } from './credentialRows';
import { nextSlice, splitIntoBatches } from './pacing';

const BATCH_SIZE = 20;
/** Half a frame: the rest of it belongs to the screens. */
const SLICE_MS = 8;
const REFETCH = { priority: 'low', maxRetries: 3, initialDelay: 30_000 } as const;
/** In SQLite's words the storage takes nothing any more; no row is to blame for that. */
const STORAGE_FAILURE = /disk|readonly|malformed|database is closed/i;

const log = logger('SyncEngine');

export interface WrittenRows {
  /** The rows as they went into the database, without secrets. */
  rows: readonly Row[];
  createdCount: number;
  /** Why not all of them are written. */
  appError?: AppError;
}

interface Tracked {
  deletedAt?: Date | null;
  _delta?: readonly string[] | null;
}

export class RowWriter {
  /** Asked for again already: a row that is refused each time must not be fetched for ever. */
  private readonly refetched = new Set<string>();

  /** Nothing is written any more once the session `hasEnded`. */
  constructor(
    private readonly database: Database,
    private readonly hasEnded: () => boolean,
  ) {}

  /** Rows belong to the given record type unless they name another model. Never fails. */
  async bulkUpdate(recordType: string, received: readonly Row[]): Promise<WrittenRows> {
    const typeOf = ({ _model }: Row): string =>
      typeof _model === 'string' && _model ? capitalizeModelName(_model) : recordType;
    try {
      const { rows: kept, unstored } = await withoutCredentials(received, typeOf);
      // Without one it would become another record each time it comes.
      const rows = kept.filter(({ id }) => id);
      if (rows.length < kept.length) log.warn('bulkUpdate.rows.nameless', { modelName: recordType });
      for (const row of unstored) this.refetch(row, new Error('Credentials not stored'));

      let createdCount = 0;
      let sliceEndsAt = 0;
      for (const batch of splitIntoBatches(rows, BATCH_SIZE)) {
        if (clock.monotonic() >= sliceEndsAt) {
          await nextSlice();
          this.requireSession();
          sliceEndsAt = clock.monotonic() + SLICE_MS;
        }
        createdCount += this.writeBatch(batch, typeOf);
      }
      return { rows, createdCount };
    } catch (cause) {
      if (!this.hasEnded()) {
        const itemIds = received.slice(0, BATCH_SIZE).map(({ id }) => id);
        log.error('bulkUpdate.write.failed', { modelName: recordType, batchSize: received.length, itemIds }, cause);
      }
      return { rows: [], createdCount: 0, appError: toAppError(cause) };
    }
  }

  private requireSession(): void {
    if (this.hasEnded()) throw new Error('The session has ended');
  }

  /** Answers how many records are new. One refused row does not keep the others out. */
  private writeBatch(batch: readonly Row[], typeOf: (row: Row) => string): number {
    try {
      return this.database.write(() => batch.filter((row) => this.writeRow(typeOf(row), row)).length);
    } catch (cause) {
      if (isError(cause) && STORAGE_FAILURE.test(cause.message)) throw cause;
      const [row, ...others] = batch;
      if (others.length > 0) return batch.reduce((sum, one) => sum + this.writeBatch([one], typeOf), 0);
      if (row) this.refuse({ type: typeOf(row), id: String(row.id) }, cause);
      return 0;
    }
  }

  private refuse(row: RowId, cause: unknown): void {
    log.warn('bulkUpdate.preprocess.failed', { modelName: row.type, id: row.id }, cause);
    this.refetch(row, cause);
  }

  private refetch({ type, id }: RowId, cause: unknown): void {
    const key = `${type}/${id}`;
    if (this.refetched.has(key)) return;
    this.refetched.add(key);
    deferItemRefetch(type, id, cause);
  }

  /** Inside a transaction. Answers whether the record is new. */
  private writeRow(type: string, received: Row): boolean {
    const { database } = this;
    const model = getModelClass(type);
    const answer = model?.fromServer(received) ?? received;
    const known = database.objectForPrimaryKey<Tracked>(type, String(answer.id));
    const taken = takeOverTwins(database, type, (known && model?.overKnown(answer, known)) ?? answer, known);
    if (!taken) return false;
    const { row } = taken;
    const lastSyncedAt = new Date();
    if (!known && model) {
      const values = taken.delta.length > 0 ? { ...withoutLocalChanges(row, taken.delta), ...taken.values } : row;
      model.create(database, { ...values, lastSyncedAt, _delta: taken.delta });
      return true;
    }
    const stored = model?.toStored(row) ?? toStoredRow(type, row);
    const _delta = mergedDelta(known?._delta ?? [], taken.delta);
    const values = {
      ...(_delta.length > 0 ? withoutLocalChanges(stored, _delta) : stored),
      ...taken.values,
      modifiedAt: (known && stored.modifiedAt) ?? lastSyncedAt,
      lastSyncedAt,
      _delta,
    };
    replacingLinks(database, model?.schema, known, values, () => database.create(type, values, 'modified'));
    return !known;
  }
}

/** A record that was deleted here and begun anew lives on. */
function mergedDelta(listed: readonly string[], taken: readonly string[]): string[] {
  const kept = taken.length > 0 ? listed.filter((name) => name !== DELETED_MARKER) : listed;
  return joinedDeltas(kept, taken);
}

/** Asks the queue of deferred operations to fetch a record once more, later. */
export function deferItemRefetch(modelName: string, itemId: string, cause: unknown): void {
  const reason = messageOf(cause);
  const data = { modelName, itemId, reason };
  const request = { operation: 'sync_refetch_item', data, options: REFETCH, error: reason };
  globalEventEmitter.emit(Events.DEFERRED_OPERATION_REQUEST, request, 'SyncEngine');
}
