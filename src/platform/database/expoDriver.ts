/** The driver over expo-sqlite's synchronous calls. */
import type { SqlConnection, SqlStatement, SqlValue } from './driver';

/** The part of the library's interface that is used here. */
export interface ExpoDatabase {
  execSync(source: string): void;
  prepareSync(source: string): ExpoStatement;
  closeSync(): void;
}

interface ExpoStatement {
  executeForRawResultSync(values: SqlValue[]): { getAllSync(): unknown[] };
  executeSync(values: SqlValue[]): unknown;
  finalizeSync(): void;
}

/** The library's failures carry codes, which the app's repositories would hand on as its own. */
function withoutCode<T>(call: () => T): T {
  try {
    return call();
  } catch (cause) {
    throw new Error(cause instanceof Error ? cause.message : String(cause), { cause });
  }
}

class PhoneStatement implements SqlStatement {
  constructor(private readonly statement: ExpoStatement) {}

  all(values: readonly SqlValue[]): SqlValue[][] {
    return withoutCode(() => this.statement.executeForRawResultSync([...values]).getAllSync() as SqlValue[][]);
  }

  run(values: readonly SqlValue[]): void {
    withoutCode(() => this.statement.executeSync([...values]));
  }

  finalize(): void {
    this.statement.finalizeSync();
  }
}

/** A commit then costs one append, and outlives the app's process. */
export const PHONE_SETTINGS = 'PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL';

export const connectPhone = (database: ExpoDatabase): SqlConnection => ({
  exec: (sql) => withoutCode(() => database.execSync(sql)),
  prepare: (sql) => new PhoneStatement(withoutCode(() => database.prepareSync(sql))),
  close: () => database.closeSync(),
  // The log is the system's before a commit returns.
  saved: async () => undefined,
  // The log beside the file still holds rows that were deleted since.
  flushed: async () => withoutCode(() => database.execSync('PRAGMA wal_checkpoint(TRUNCATE)')),
});
