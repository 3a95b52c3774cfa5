/** What was changed on the device: found for its upload, and ticked off when the server has it. */
import { deltaAfterUpload, joinedDeltas } from '@/data/records/base/rows';
import { fieldAsText, toPlainObject } from '@/data/records/base/stringified';
import type { Database } from '@/platform/database/types';
import type { Change, SyncModelConfig } from '../models/modelConfig';

interface Tracked {
  _delta?: readonly string[] | null;
}

/** Whether the records keep a list of their changed fields, which an upload empties. */
const tracksChanges = ({ downloadOnly, usesDeltaTracking, getChanges }: SyncModelConfig): boolean =>
  !downloadOnly && (usesDeltaTracking === true || !getChanges);

export class LocalChanges {
  constructor(private readonly database: Database) {}

  async collect(config: SyncModelConfig): Promise<readonly Change[]> {
    if (config.downloadOnly) return [];
    const records = await (config.getChanges?.() ??
      config.repository?.findPendingSync() ??
      this.changedRecords(config));
    const changes = records.map((record) => toPlainObject(record) as Change);
    return changes.length > 0 && config.beforeSync ? config.beforeSync(changes) : changes;
  }

  async count(config: SyncModelConfig): Promise<number> {
    if (config.downloadOnly) return 0;
    return (config.getChanges ? await config.getChanges() : this.changedRecords(config)).length;
  }

  /**
   * A field leaves the list of changes when it still holds the value that was sent. One that was
   * edited meanwhile stays listed, so that the server's row does not undo the edit.
   */
  tickOff(config: SyncModelConfig, uploaded: readonly Change[]): void {
    if (uploaded.length === 0 || !tracksChanges(config)) return;
    this.database.write(() => {
      for (const sent of uploaded) {
        const record = this.database.objectForPrimaryKey<Tracked>(config.modelName, sent.id);
        if (!record) continue;
        const present = record.toJSON();
        const isSent = (field: string): boolean =>
          sent._delta.includes(field) && fieldAsText(present, field) === fieldAsText(sent, field);
        // Another call may have brought a newer value and ticked it off, and this older one may have arrived after it.
        const listed = record._delta ?? [];
        const tickedOff = sent._delta.filter((field) => !listed.includes(field));
        const _delta = deltaAfterUpload(joinedDeltas(listed, tickedOff), isSent);
        const lastSyncedAt = _delta.length > 0 ? undefined : new Date();
        this.database.create(config.modelName, { id: sent.id, _delta, lastSyncedAt }, 'modified');
      }
    });
  }

  /** Forgets the changes without an upload. */
  clear(config: SyncModelConfig, ids: readonly string[]): void {
    if (!tracksChanges(config)) return;
    this.database.write(() => {
      for (const id of ids) {
        const record = this.database.objectForPrimaryKey(config.modelName, id);
        if (record) this.database.create(config.modelName, { id, _delta: [] }, 'modified');
      }
    });
  }

  private changedRecords({ modelName }: SyncModelConfig): readonly object[] {
    return this.database.objects(modelName).filtered('_delta.@count > 0').sorted('modifiedAt', true);
  }
}
