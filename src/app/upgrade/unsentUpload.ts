/**
 * Sends the changes that a replaced database still had to upload. They are kept in a file, each
 * record type until its upload has succeeded; what fails now is taken up by the next start.
 */
import { logger } from '@/core/log/logger';
import { dropUnsent, putFirst, readUnsent } from '@/data/database/unsent';
import {
  type CapturedDirtyRecords,
  getCapturedDirtyRecords,
  type PlainRecord,
  type RecordsByType,
} from '@/data/database/upgrade';
import type { Row } from '@/data/records/base/rows';
import { serializeForSync } from '@/data/records/base/stringified';
import { PersonContextModel, PersonInsightModel } from '@/data/records/person/personInsights';
import type { SyncTransport } from '@/remote/sync/engine/transport';
import type { Change, SyncModelConfigs } from '@/remote/sync/models/modelConfig';
import { MODEL_SYNC_CONFIGS } from '@/remote/sync/models/models';

const LIMIT = 100;

const log = logger('SchemaUpgradeSync');
const configs: SyncModelConfigs = MODEL_SYNC_CONFIGS;

/** A person travels with contexts and insights, which are not in the new database. */
function withOwn(person: Row, { PersonContext = [], PersonInsight = [] }: RecordsByType): Row {
  const ofPerson = (records: PlainRecord[], fields: readonly string[]) =>
    records.filter(({ personId }) => personId === person.id).map((record) => serializeForSync(record, fields));
  return {
    ...person,
    contexts: ofPerson(PersonContext, PersonContextModel.stringifyObjects),
    insights: ofPerson(PersonInsight, PersonInsightModel.stringifyObjects),
  };
}

async function shape(modelType: string, records: PlainRecord[], related: RecordsByType): Promise<readonly Row[]> {
  const rows = (await configs[modelType]?.prepareSyncData?.(records as Change[])) ?? records;
  return modelType === 'Person' ? rows.map((person) => withOwn(person, related)) : rows;
}

/** One type after the other, until `abort`: the next person to sign in must not send them. */
async function uploadCapturedRecords(
  transport: Pick<SyncTransport, 'sync'>,
  { dirtyRecords, personRelated }: CapturedDirtyRecords,
  abort?: AbortSignal,
): Promise<void> {
  for (const [modelType, records] of Object.entries(dirtyRecords)) {
    if (abort?.aborted) return;
    try {
      const objectsUp = await shape(modelType, records, personRelated);
      await transport.sync({ modelType, objectsUp, syncUntil: 0, limit: LIMIT, background: false, abort });
      await dropUnsent(modelType);
      log.info(`Schema upgrade: uploaded ${records.length} ${modelType} record(s)`);
    } catch (cause) {
      log.warn(`Schema upgrade: failed to upload ${modelType}`, {}, cause);
    }
  }
}

/** Sends what is left of them, if anything. Never fails. */
export function uploadKeptRecords(transport: Pick<SyncTransport, 'sync'>, abort?: AbortSignal): Promise<void> {
  const upload = async (): Promise<void> => {
    // Read anew: the copy in memory doesn't know what was edited since.
    getCapturedDirtyRecords();
    const kept = await readUnsent();
    if (kept) await uploadCapturedRecords(transport, kept, abort);
  };
  const uploaded = upload().catch((cause) => log.warn('Schema upgrade: dirty record upload failed', {}, cause));
  putFirst(uploaded);
  return uploaded;
}
