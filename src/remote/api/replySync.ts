/**
 * Stores the records that a reply brings beside its result: the card that a registration made,
 * the offer that a redemption used up. The server's values replace the local ones, also those
 * that wait for their upload, because such a reply answers what the person has just done. What a row
 * does not carry, it does not answer: an edit of that goes on waiting, and so does what the person has written.
 *
 * Nothing that goes wrong here keeps the reply from its caller; synchronisation brings the rows
 * again.
 */
import { ErrorCategory, ErrorHandler, ErrorSeverity } from '@/core/errors/errorHandler';
import { type EventBus, EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { readTime } from '@/core/time/readTime';
import { isObject, type PlainObject } from '@/core/util/objects';
import { getRealmInstance } from '@/data/database/handle';
import { capitalizeModelName, getModelClass } from '@/data/database/models';
import { toStoredRow } from '@/data/database/schemas';
import type { BaseModel } from '@/data/records/base/baseModel';
import { changedMembers, deltaAfterReplacement, deltaAfterUpload, withoutLocalChanges } from '@/data/records/base/rows';
import { fieldAsText, toPlainObject } from '@/data/records/base/stringified';
import type { Database, Stored } from '@/platform/database/types';
import { withoutCredentials } from '../sync/engine/credentialRows';
import { type SyncedMeanwhile, timesOf } from '../sync/engine/overtaken';
import type { SyncReply, SyncRow } from './types';

/** Actions that wait for a record, which the reply may have brought. */
export interface DeferredActions {
  processDeferredActions(): Promise<unknown>;
}

interface SyncChanges {
  upserts: SyncRow[];
  deletes: SyncRow[];
}

/** Only some types keep a list of changes. */
interface Tracked {
  _delta?: readonly string[];
}

/** The event that announces a row of a model, and what it tells of it. */
type Announcement = readonly [event: string, describe: (row: SyncRow) => PlainObject];

const idOnly = ({ id }: SyncRow): PlainObject => ({ id });

const ANNOUNCEMENTS: Readonly<Record<string, Announcement>> = {
  Card: [Events.CARD_CREATED, ({ id, personId, masterId, state }) => ({ cardId: id, personId, masterId, state })],
  CardMaster: [Events.CARDMASTER_CREATED, idOnly],
  Offer: [
    Events.OFFER_CREATED,
    ({ id, merchantId, title, description, discount }) => ({ offerId: id, merchantId, title, description, discount }),
  ],
  Reward: [
    Events.REWARD_CREATED,
    ({ id, personId, cardId, masterId, type }) => ({ rewardId: id, personId, cardId, masterId, type }),
  ],
  Message: [
    Events.MESSAGE_CREATED,
    ({ id, personId, templateId, subject }) => ({ messageId: id, personId, templateId, subject }),
  ],
  Place: [Events.PLACE_CREATED, ({ id, name, address, lat, lng }) => ({ placeId: id, name, address, lat, lng })],
  PlaceList: [Events.PLACELIST_CREATED, idOnly],
  Merchant: [Events.MERCHANT_CREATED, idOnly],
  Action: [Events.ACTION_CREATED, idOnly],
  Person: [Events.PERSON_CREATED, (row) => ({ id: row.id, data: row })],
  WidgetData: [Events.WIDGET_DATA_CREATED, ({ id, key, cardId }) => ({ id, widgetKey: key, cardId })],
  UserSettings: [Events.USER_SETTINGS_CREATED, idOnly],
};

const log = logger('SyncProcessor');

let storedActions: DeferredActions | null = null;

/** Null ends it with the mode that set it. */
export function setStoredActionsForSync(actions: DeferredActions | null): void {
  storedActions = actions;
}

const typeOf = ({ _model }: SyncRow): string => capitalizeModelName(String(_model));

export class SyncProcessor {
  /** Ends when the payloads before are stored: an older one must not overwrite a newer. */
  private previous: Promise<unknown> = Promise.resolve();

  constructor(
    readonly database: Database = getRealmInstance(),
    private readonly eventEmitter: EventBus = globalEventEmitter,
  ) {}

  /**
   * Answers the reply as it came. `isCurrent` turns false when the session that asked has ended;
   * `overtaken` holds what was synchronised while the reply was under way.
   */
  async process<Reply extends SyncReply>(
    reply: Reply,
    personId?: string,
    isCurrent: () => boolean = () => true,
    overtaken: SyncedMeanwhile = [],
  ): Promise<Reply> {
    const { sync } = reply;
    if (sync === undefined || sync === null) return reply;
    const turn = this.previous.then(() => this.apply(this.categorize(sync, personId), isCurrent, overtaken));
    this.previous = turn.catch(() => undefined);
    try {
      await turn;
      if (isCurrent()) void this.processDeferredActions();
    } catch (cause) {
      log.error('[SyncProcessor] Sync processing failed (non-fatal)', cause);
    }
    return reply;
  }

  categorize(sync: unknown, personId?: string): SyncChanges {
    const changes: SyncChanges = { upserts: [], deletes: [] };
    const sort = (rows: unknown): void => {
      for (const row of Array.isArray(rows) ? rows : []) {
        if (isObject(row)) this.categorizeItem(row, changes, personId);
      }
    };
    if (Array.isArray(sync)) sort(sync);
    else if (isObject(sync)) {
      const { deletes, ...groups } = sync;
      if (Array.isArray(deletes)) changes.deletes.push(...deletes.filter(isObject));
      for (const rows of Object.values(groups)) sort(rows);
    }
    return changes;
  }

  private categorizeItem(row: SyncRow, { upserts, deletes }: SyncChanges, personId?: string): void {
    if (row.personId && personId && row.personId !== personId) {
      reportForeignRow(row, personId);
      deletes.push(row);
    } else if (row._deleted) {
      upserts.push({ ...row, deletedAt: row.deletedAt ?? new Date() });
    } else {
      upserts.push(row);
    }
  }

  private async apply(
    { upserts, deletes }: SyncChanges,
    isCurrent: () => boolean,
    overtaken: SyncedMeanwhile,
  ): Promise<void> {
    if (!isCurrent()) return;
    const { rows, unstored } = await withoutCredentials(upserts, typeOf);
    if (unstored.length > 0) log.warn('[SyncProcessor] Credentials not stored', { rows: unstored });
    if (!isCurrent()) return;
    if (rows.length > 0) {
      const synced = timesOf(overtaken);
      const written = this.database.write(() => rows.filter((row) => this.upsert(row, synced.get(row.id))));
      for (const row of written) this.announce(row);
    }
    if (deletes.length > 0) {
      this.database.write(() => {
        for (const row of deletes) this.remove(row);
      });
    }
  }

  /** Whether the record is there now: as the row has it, or as it was synchronised at a later time. */
  private upsert(row: SyncRow, syncedAt: unknown): boolean {
    if (!row._model || !row.id) {
      log.warn('[SyncProcessor] Sync item missing _model or id');
      return false;
    }
    const modelName = typeOf(row);
    const now = new Date();
    try {
      const known = this.database.objectForPrimaryKey<Tracked>(modelName, String(row.id));
      if (known && readTime(row.modifiedAt) < readTime(syncedAt)) return true;
      const model = getModelClass(modelName);
      if (model && known) {
        const left = deltaAfterUpload(known._delta ?? [], (change) => model.isSettledBy(row, change));
        if (left.length !== known._delta?.length) model.mark(known, { _delta: left });
      }
      const answer = model && known ? withoutUnanswered(model, row, known) : row;
      const _delta = deltaAfterReplacement(answer, known?._delta);
      const values = { ...answer, modifiedAt: now, lastSyncedAt: now, _delta };
      if (model) {
        const stored = model.fromServer(values);
        model.create(this.database, known ? model.overKnown(stored, known) : stored);
      } else this.createDirectly(modelName, values);
      return true;
    } catch (cause) {
      log.error(`[SyncProcessor] Failed to upsert ${modelName}`, { modelName, rawModelName: row._model }, cause);
      return false;
    }
  }

  private createDirectly(modelName: string, values: SyncRow): void {
    log.warn(`[SyncProcessor] No Model class for ${modelName}, using direct create`);
    this.database.create(modelName, toStoredRow(modelName, values), 'modified');
  }

  private remove({ _model, id }: SyncRow): void {
    if (!_model || !id) {
      log.warn('[SyncProcessor] Delete item missing _model or id');
      return;
    }
    const modelName = capitalizeModelName(String(_model));
    try {
      const record = this.database.objectForPrimaryKey(modelName, String(id));
      if (!record?.isValid()) return;
      const model = getModelClass(modelName);
      if (model) model.delete(this.database, record);
      else this.database.delete(record);
    } catch (cause) {
      log.error(`[SyncProcessor] Failed to delete ${modelName}`, { modelName, rawModelName: _model, id }, cause);
    }
  }

  /** Also for rows that changed a known record, and for those marked deleted. */
  private announce(row: SyncRow): void {
    const [event, describe] = ANNOUNCEMENTS[typeOf(row)] ?? [];
    if (!event || !describe) return;
    const timestamp = new Date().toISOString();
    this.eventEmitter.emit(event, { ...describe(row), source: EventSource.API, timestamp });
  }

  private async processDeferredActions(): Promise<void> {
    try {
      await storedActions?.processDeferredActions();
    } catch (cause) {
      log.error('[SyncProcessor] Failed to process deferred actions', cause);
    }
  }
}

/**
 * A reply holds the whole record, also to a call that had nothing to do with what people have written on it. So only
 * the value that was entered answers such an edit; what waits longer than that keeps its place.
 */
function withoutUnanswered(model: typeof BaseModel, row: SyncRow, known: Stored<Tracked>): SyncRow {
  const delta = known._delta ?? [];
  const written = delta.filter((field) => model.isWritten(field) && changedMembers(delta, field).length === 0);
  if (written.length === 0) return row;
  const [given, present] = [toPlainObject(model.toStored(row)), known.toJSON()];
  const isOpen = (field: string): boolean => fieldAsText(given, field) !== fieldAsText(present, field);
  return withoutLocalChanges(row, written.filter(isOpen));
}

function reportForeignRow({ _model, id, personId }: SyncRow, currentUserId: string): void {
  const error = new Error("Rejecting object from different user - backend returned wrong user's data");
  void ErrorHandler.handleError(error, ErrorCategory.VALIDATION, ErrorSeverity.HIGH, {
    feature: 'sync',
    action: 'categorizeItem',
    metadata: {
      source: 'SyncProcessor',
      model: _model,
      objectId: id,
      objectPersonId: personId,
      currentUserId,
      reason: 'personId_mismatch',
    },
  });
}

let shared: SyncProcessor | null = null;

/** For payloads that arrive outside a reply, such as a push. */
export function getSyncProcessor(): SyncProcessor {
  if (!shared || shared.database.isClosed) shared = new SyncProcessor();
  return shared;
}
