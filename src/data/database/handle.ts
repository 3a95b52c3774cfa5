import type { Database } from '@/platform/database/types';

/** The open database for code that is not handed one; only the database manager sets it. */
let handle: Database | null = null;

export function getRealmInstance(): Database {
  if (!handle) throw new Error('Database not initialized. Call initialize() first.');
  return handle;
}

export function setRealmInstance(database: Database): void {
  handle = database;
}

export function clearRealmInstance(): void {
  handle = null;
}
