/**
 * The database in a browser and in Node: SQLite as WebAssembly.
 *
 * A browser lets nobody write files synchronously on the page's own thread. There the file
 * lives in memory and its changed blocks follow into the browser's database.
 */
import { inBrowser, nodeFileSystem } from '../host';
import { openBrowserShelf } from '../indexedDb';
import { networkControls } from '../network/index.web';
import { openFile } from './objects/open';
import type { Database, DatabaseConfig, DatabaseFiles } from './types';
import { openBrowserPlace } from './wasm/browserPlace';
import { connect, settingsFor } from './wasm/connection';
import { openMemoryPlace } from './wasm/memoryPlace';
import { openNodePlace } from './wasm/nodePlace';
import type { DatabasePlace } from './wasm/place';
import type { SqliteModule } from './wasm/sqlite';
import { startSqlite } from './wasm/start';

const IN_MEMORY = ':memory:';

function openPagePlace(): DatabasePlace {
  const pages = openBrowserPlace(openBrowserShelf('records'));
  // When another page of the app writes the file now, this one starts over with it before the person changes anything.
  const startOver = async () => {
    if (document.visibilityState === 'visible' && (await pages.isTakenOver())) location.reload();
  };
  document.addEventListener('visibilitychange', startOver);
  // Of two windows side by side, none is ever hidden.
  window.addEventListener('focus', startOver);
  // Until then it is cut off: it would send older edits, and move the cursors that all pages share past rows that it cannot keep.
  const others = new BroadcastChannel('orvik-records');
  others.onmessage = async () => {
    if (await pages.isTakenOver()) networkControls.goOffline();
  };
  const load = async (path: string) => {
    await pages.load(path);
    others.postMessage(path);
  };
  // A hidden page may never run again.
  const saveNow = () => void pages.save().catch(() => undefined);
  document.addEventListener('visibilitychange', () => document.visibilityState === 'hidden' && saveNow());
  window.addEventListener('pagehide', saveNow);
  return { ...pages, load };
}

function choosePlace(): DatabasePlace {
  if (inBrowser) return openPagePlace();
  const root = globalThis.process?.env?.ORVIK_DATA_DIR;
  const fs = nodeFileSystem();
  return root && fs ? openNodePlace(fs, root) : openMemoryPlace();
}

const place = choosePlace();

let engine: Promise<SqliteModule> | undefined;

export async function openDatabase(config: DatabaseConfig): Promise<Database> {
  engine ??= startSqlite(place.files).catch((cause) => {
    engine = undefined;
    throw cause;
  });
  const [sqlite] = await Promise.all([engine, config.path === IN_MEMORY || place.load(config.path)]);
  return openFile(config, connect(sqlite, config.path, place.flushed), settingsFor(place.journalMode));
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
  size: async (path) => (await place.read(path))?.length ?? 0,
  read: place.read,
  write: place.write,
  delete: place.delete,
  canInflateAssets: true,
  inflateAsset: async (name, path) => {
    const inflated = (await readAsset(name)).stream().pipeThrough(new DecompressionStream('gzip'));
    await place.write(path, new Uint8Array(await new Response(inflated).arrayBuffer()));
  },
};
