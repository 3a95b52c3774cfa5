/**
 * The app's folders in a browser: one table from path to content, kept in the browser's
 * database. The content stays on disk until someone reads it. Node forgets it at its end.
 */
import { inBrowser } from '../host';
import { keepsBlobs, openBrowserShelf } from '../indexedDb';
import { isOffline } from '../network/index.web';
import type { Files } from './types';

const FOLDER = 'folder';
type Entry = Blob | typeof FOLDER;

/** As on phones, which have one folder for all that can be fetched again. */
const ROOTS = { documentsPath: '/documents', cachesPath: '/caches', temporaryPath: '/caches' };

/** What a file is kept as where the browser refuses blobs. It has all that it keeps in memory there anyway. */
interface Plain {
  readonly bytes: ArrayBuffer;
  readonly type: string;
}

const shelf = inBrowser ? openBrowserShelf<Entry | Plain>('files') : null;
const entries = new Map<string, Entry>(Object.values(ROOTS).map((path) => [path, FOLDER]));
const uris = new WeakMap<Blob, string>();

const loaded = shelf?.entries().then((stored) => {
  for (const [path, entry] of stored) {
    const isEntry = entry === FOLDER || entry instanceof Blob;
    entries.set(path, isEntry ? entry : new Blob([entry.bytes], { type: entry.type }));
  }
});

const toKept = async (entry: Entry | undefined): Promise<Entry | Plain | undefined> =>
  entry === undefined || entry === FOLDER || (await keepsBlobs())
    ? entry
    : { bytes: await entry.arrayBuffer(), type: entry.type };

type Changes = ReadonlyArray<readonly [path: string, entry: Entry | undefined]>;

let lastKept: Promise<unknown> = Promise.resolve();

/** One after the other: the bytes of a large file come later than those of what replaces it. */
function keep(changes: Changes): Promise<void> {
  const run = lastKept.then(async () => {
    await shelf?.put(await Promise.all(changes.map(async ([path, entry]) => [path, await toKept(entry)] as const)));
  });
  lastKept = run.catch(() => undefined);
  return run;
}

const clean = (path: string): string => path.replace(/^file:\/\//, '').replace(/\/+$/, '');
const parentOf = (path: string): string => path.slice(0, path.lastIndexOf('/'));
const isWithin = (folder: string) => (path: string) => path === folder || path.startsWith(`${folder}/`);

/** Applies changes to the table and keeps them; an undefined entry goes. */
async function change(changes: Changes): Promise<void> {
  await loaded;
  const made = new Set(changes.flatMap(([path, entry]) => (entry === FOLDER ? path : [])));
  for (const [path, entry] of changes) {
    const folder = parentOf(path);
    if (entry !== undefined && entry !== FOLDER && !made.has(folder) && entries.get(folder) !== FOLDER) {
      throw new Error(`No such folder: ${parentOf(path)}`);
    }
  }
  for (const [path, entry] of changes) {
    if (entry === undefined) entries.delete(path);
    else entries.set(path, entry);
  }
  if (shelf) await keep(changes);
}

async function fileAt(path: string): Promise<Blob> {
  await loaded;
  const entry = entries.get(clean(path));
  if (entry === undefined || entry === FOLDER) throw new Error(`No such file: ${path}`);
  return entry;
}

/** A file or folder with its content, as pairs under the new path. */
async function transplant(from: string, to: string): Promise<Array<[string, Entry]>> {
  await loaded;
  const paths = [...entries.keys()].filter(isWithin(from));
  if (paths.length === 0) throw new Error(`No such file: ${from}`);
  return paths.map((path) => [to + path.slice(from.length), entries.get(path) ?? FOLDER]);
}

function toBytes(content: string, encoding: 'utf8' | 'base64'): Uint8Array<ArrayBuffer> {
  if (encoding === 'utf8') return new TextEncoder().encode(content);
  return Uint8Array.from(atob(content), (character) => character.charCodeAt(0));
}

async function toBase64(blob: Blob): Promise<string> {
  const bytes = new Uint8Array(await blob.arrayBuffer());
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
}

export const files: Files = {
  ...ROOTS,
  exists: async (path) => {
    await loaded;
    return entries.has(clean(path));
  },
  size: async (path) => (await fileAt(path)).size,
  inspect: async (path) => {
    await loaded;
    const entry = entries.get(clean(path));
    if (entry === undefined) return null;
    const held = [...entries].flatMap(([place, held]) => (held !== FOLDER && isWithin(clean(path))(place) ? held : []));
    return { isFolder: entry === FOLDER, size: held.reduce((sum, { size }) => sum + size, 0) };
  },
  makeFolder: async (path) => {
    const missing: Array<[string, Entry]> = [];
    await loaded;
    for (let folder = clean(path); folder && !entries.has(folder); folder = parentOf(folder)) {
      missing.push([folder, FOLDER]);
    }
    await change(missing);
  },
  list: async (path) => {
    await loaded;
    const folder = clean(path);
    if (entries.get(folder) !== FOLDER) throw new Error(`No such folder: ${path}`);
    return [...entries.keys()]
      .filter((entry) => parentOf(entry) === folder)
      .map((entry) => entry.slice(folder.length + 1));
  },
  read: async (path, encoding) => {
    const file = await fileAt(path);
    return encoding === 'utf8' ? file.text() : toBase64(file);
  },
  write: (path, content, encoding) => change([[clean(path), new Blob([toBytes(content, encoding)])]]),
  move: async (from, to) => {
    const moved = await transplant(clean(from), clean(to));
    const left = [...entries.keys()].filter(isWithin(clean(from)));
    await change([...left.map((path) => [path, undefined] as const), ...moved]);
  },
  copy: async (from, to) => change(await transplant(clean(from), clean(to))),
  delete: async (path) => {
    await loaded;
    await change([...entries.keys()].filter(isWithin(clean(path))).map((gone) => [gone, undefined]));
  },
  download: async ({ url, path }) => {
    if (isOffline()) throw new Error('No network');
    const response = await fetch(url);
    const content = await response.blob();
    await change([[clean(path), content]]);
    return { statusCode: response.status, bytesWritten: content.size };
  },
  toUri: (path) => {
    const entry = entries.get(clean(path));
    if (entry === undefined || entry === FOLDER) return `file://${clean(path)}`;
    const uri = uris.get(entry) ?? URL.createObjectURL(entry);
    uris.set(entry, uri);
    return uri;
  },
};

/** The content behind an address: one of our files, or anything that the browser can load. */
export async function readAddress(uri: string): Promise<Blob> {
  const isOurs = Object.values(ROOTS).some((root) => isWithin(root)(clean(uri)));
  return isOurs ? fileAt(uri) : (await fetch(uri)).blob();
}

/** Writes what a browser hands out, without the way through text. */
export const writeContent = (path: string, content: Blob): Promise<void> => change([[clean(path), content]]);
