/** What the sync engine has to know of a model; the table is in `models.ts`. */
import type { PlainObject } from '@/core/util/objects';
import type { Row } from '@/data/records/base/rows';
import type { SyncReply } from '../engine/transport';

/**
 * A plain copy of a record, taken when the changes were collected: what is sent, and compared
 * later, is one state, whatever happens to the record while the server answers.
 */
export type Change = Row & { readonly id: string; readonly _delta: readonly string[] };

type Eventually<T> = T | Promise<T>;

export interface SyncModelConfig {
  /** The record type; other than the key where two models share one. */
  readonly modelName: string;
  /** Smaller goes first; 10 without it. */
  readonly priority?: number;
  readonly isEssential?: boolean;
  /** Nothing of it is uploaded. */
  readonly downloadOnly?: boolean;
  readonly backgroundSync?: boolean;
  /** The records keep a list of their changes, although `getChanges` finds them. */
  readonly usesDeltaTracking?: boolean;

  /** The records to upload. */
  readonly getChanges?: () => Eventually<readonly object[]>;
  /** Knows them as well, where nothing else finds them. */
  readonly repository?: { findPendingSync(): Promise<readonly object[]> };
  /** Those of them that are really sent. The others stay as they are. */
  readonly beforeSync?: (changes: readonly Change[]) => Eventually<readonly Change[]>;
  /** The changes in their wire form. */
  readonly prepareSyncData?: (changes: readonly Change[]) => Eventually<readonly Row[]>;
  readonly getSyncOptions?: () => Eventually<{ contexts?: PlainObject; signals?: PlainObject }>;
  /** Runs when the rows are written, before the cursor moves. */
  readonly afterSync?: (reply: SyncReply, uploaded: readonly Change[]) => Eventually<void>;
}

export type SyncModelConfigs = Readonly<Record<string, SyncModelConfig>>;
