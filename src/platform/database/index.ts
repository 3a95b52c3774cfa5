/** The database on a phone: the SQLite that comes with the app, in the documents folder. */
import { File } from 'expo-file-system';
import { openDatabaseSync } from 'expo-sqlite';
import { files } from '../files';
import { canInflateAssets, gunzipBundledAsset } from '../nativeModules';
import { connectPhone, PHONE_SETTINGS } from './expoDriver';
import { openFile } from './objects/open';
import type { Database, DatabaseConfig, DatabaseFiles } from './types';

const IN_MEMORY = ':memory:';
/** What SQLite keeps beside a file in write-ahead mode. */
const JOURNALS = ['-wal', '-shm'];

const locate = (path: string): string => `${files.documentsPath}/${path}`;
const fileAt = (path: string): File => new File(files.toUri(locate(path)));

export async function openDatabase(config: DatabaseConfig): Promise<Database> {
  const folder = config.path === IN_MEMORY ? undefined : files.documentsPath;
  return openFile(config, connectPhone(openDatabaseSync(config.path, {}, folder)), PHONE_SETTINGS);
}

async function deleteJournals(path: string): Promise<void> {
  for (const suffix of JOURNALS) await files.delete(locate(path + suffix));
}

/** Lets `make` fill a new file and puts it in the old one's place in one step. */
async function replace(path: string, make: (newPath: string) => Promise<void> | void): Promise<void> {
  const newPath = `${path}.new`;
  await make(newPath);
  // A journal of the old file would be played into the new one.
  await deleteJournals(path);
  await files.move(locate(newPath), locate(path));
}

const sizeOf = async (path: string): Promise<number> =>
  (await files.exists(locate(path))) ? files.size(locate(path)) : 0;

export const databaseFiles: DatabaseFiles = {
  exists: (path) => files.exists(locate(path)),
  size: async (path) => {
    const sizes = await Promise.all(['', ...JOURNALS].map((suffix) => sizeOf(path + suffix)));
    return sizes.reduce((sum, bytes) => sum + bytes);
  },
  read: async (path) => ((await files.exists(locate(path))) ? fileAt(path).bytes() : null),
  write: (path, bytes) =>
    replace(path, (newPath) => {
      const file = fileAt(newPath);
      file.write(bytes);
      // A full disk takes a part of the bytes without a word.
      if (file.size !== bytes.length) throw new Error(`No room for ${path}`);
    }),
  delete: async (path) => {
    // The file first: without its journal it would show an older state. SQLite drops a journal without a file.
    await files.delete(locate(path));
    await deleteJournals(path);
  },
  canInflateAssets,
  inflateAsset: (name, path) => replace(path, (newPath) => gunzipBundledAsset(name, locate(newPath))),
};
