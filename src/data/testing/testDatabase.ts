import { CURRENT_SCHEMA_VERSION } from '@/data/database/databaseFile';
import { clearRealmInstance, setRealmInstance } from '@/data/database/handle';
import { allSchemas } from '@/data/database/schemas';
import { openDatabase } from '@/platform/database';
import type { Database } from '@/platform/database/types';

const open = new Set<Database>();

/** An empty database of every record type, in memory, as the app's shared one; closed after the test. */
export async function openTestDatabase(): Promise<Database> {
  const database = await openDatabase({ path: ':memory:', schemaVersion: CURRENT_SCHEMA_VERSION, schema: allSchemas });
  open.add(database);
  setRealmInstance(database);
  return database;
}

afterEach(() => {
  clearRealmInstance();
  for (const database of open) database.close();
  open.clear();
});
