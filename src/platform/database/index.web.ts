/**
 * The database in a browser and in Node: SQLite as WebAssembly.
 *
 * A browser lets nobody write files synchronously on the page's own thread. There the file
 * lives in memory and its changed blocks follow into the browser's database.
 */
import { inBrowser, nodeFileSystem } from '../host';
import { openFile } from './open';
import type { Database, DatabaseConfig, DatabaseFiles } from './types';
import { connect } from './wasm/connection';
import { SqliteModule } from './wasm/engine';
import { keepFilesIn } from './wasm/files';
import { openMemoryPlace } from './wasm/memoryPlace';
import { openNodePlace } from './wasm/nodePlace';
import type { DatabasePlace } from './wasm/place';

function choosePlace(): DatabasePlace {
  const root = globalThis.process?.env?.ORVIK_DATA_DIR;
  const fs = nodeFileSystem();
  return !inBrowser && root && fs ? openNodePlace(fs, root) : openMemoryPlace();
}

const place = choosePlace();

async function readEngine(): Promise<BufferSource> {
  const fs = inBrowser ? undefined : nodeFileSystem();
  if (fs) return new Uint8Array(fs.readFileSync(require.resolve('@sqlite.org/sqlite-wasm/sqlite3.wasm')));
  const { Asset } = await import('expo-asset');
  const response = await fetch(Asset.fromModule(require('@sqlite.org/sqlite-wasm/sqlite3.wasm')).uri);
  return response.arrayBuffer();
}

async function startEngine(): Promise<SqliteModule> {
  const sqlite = SqliteModule.start(await WebAssembly.compile(await readEngine()));
  keepFilesIn(place.files, sqlite);
  return sqlite;
}

let engine: Promise<SqliteModule> | undefined;

export async function openDatabase(config: DatabaseConfig): Promise<Database> {
  engine ??= startEngine();
  const [sqlite] = await Promise.all([engine, place.load(config.path)]);
  const connection = connect(sqlite, config.path, place.flushed);
  return openFile(config, connection, () => {
    // Nobody else has the file open, so its lock and its journal need no asking each time.
    connection.exec('PRAGMA locking_mode = EXCLUSIVE');
    connection.exec(`PRAGMA journal_mode = ${place.journalMode}`);
    // A commit has to outlive the process, not the machine's power.
    connection.exec('PRAGMA synchronous = OFF');
  });
}

async function readAsset(name: string): Promise<Blob> {
  const fs = inBrowser ? undefined : nodeFileSystem();
  if (fs) return new Blob([new Uint8Array(fs.readFileSync(`public/${name}`))]);
  const response = await fetch(`/${name}`);
  if (!response.ok) throw new Error(`No such asset: ${name}`);
  return response.blob();
}

export const databaseFiles: DatabaseFiles = {
  exists: place.exists,
  read: place.read,
  write: place.write,
  delete: place.delete,
  inflateAsset: async (name, path) => {
    const inflated = (await readAsset(name)).stream().pipeThrough(new DecompressionStream('gzip'));
    await place.write(path, new Uint8Array(await new Response(inflated).arrayBuffer()));
  },
};
