/** The two ways in which the database reaches SQLite, for tests that both must pass. */
import { databaseFiles, openDatabase } from '@/platform/database';
import type { SqlStatement, SqlValue } from '../driver';
import { connectPhone, type ExpoDatabase } from '../expoDriver';
import { openFile } from '../objects/open';
import type { Database, DatabaseConfig, DatabaseFiles } from '../types';
import { connect, settingsFor } from '../wasm/connection';
import { openMemoryPlace } from '../wasm/memoryPlace';
import { startSqlite } from '../wasm/start';

export interface Engine {
  readonly name: string;
  openDatabase(config: DatabaseConfig): Promise<Database>;
  readonly files: Pick<DatabaseFiles, 'read' | 'write'>;
}

const place = openMemoryPlace();

/**
 * Answers as the phone's library does: rows as plain lists, of which the first is read with
 * the call itself and the others when they are asked for; no parameter may be undefined.
 */
export function playPhoneLibrary(statement: SqlStatement) {
  const run = (values: SqlValue[]) => {
    if (values.includes(undefined as never)) throw new Error('Cannot bind undefined');
    return statement.all(values);
  };
  return {
    executeForRawResultSync: (values: SqlValue[]) => {
      const rows = run(values);
      return { getAllSync: () => rows.splice(0) };
    },
    executeSync: (values: SqlValue[]) => ({ changes: run(values).length }),
    finalizeSync: () => statement.finalize(),
  };
}

async function openPhoneDatabase(path: string): Promise<ExpoDatabase> {
  const connection = connect(await startSqlite(place.files), path, place.flushed);
  return {
    execSync: (sql) => connection.exec(sql),
    prepareSync: (sql) => playPhoneLibrary(connection.prepare(sql)),
    closeSync: () => connection.close(),
  };
}

export const engines: readonly Engine[] = [
  { name: 'browser', openDatabase, files: databaseFiles },
  {
    name: 'phone',
    openDatabase: async (config) =>
      openFile(config, connectPhone(await openPhoneDatabase(config.path)), settingsFor(place.journalMode)),
    files: place,
  },
];
