/** Looks through the app's own folders. What can't be read is left out. */
import { logger } from '@/core/log/logger';
import { DB_PATH } from '@/data/database/databaseFile';
import { files } from '@/platform/files';
import type { FileFacts } from '@/platform/files/types';

const log = logger('FilesystemTab');

export interface FileEntry extends FileFacts {
  readonly path: string;
  readonly name: string;
  readonly isRoot?: boolean;
}

/** An entry is found when it lies at most this far below its root. */
const MAX_DEPTH = 11;

/** Some phones have one folder for both. */
const ROOTS = new Map([
  [files.temporaryPath, 'Temporary'],
  [files.cachesPath, 'Caches'],
  [files.documentsPath, 'Documents'],
]);

/** The database, and what is still to be sent. */
const PROTECTED = [DB_PATH, 'orvik-unsent.json', 'orvik-outbox.json'];
const isProtected = ({ path }: Pick<FileEntry, 'path'>): boolean => PROTECTED.some((name) => path.includes(name));

async function entryAt(path: string, name: string): Promise<FileEntry[]> {
  const facts = await files.inspect(path);
  return facts ? [{ ...facts, path, name }] : [];
}

const inOrder = (entries: readonly FileEntry[]): FileEntry[] =>
  [...entries].sort(
    (one, other) => Number(other.isFolder) - Number(one.isFolder) || one.name.localeCompare(other.name),
  );

async function readFolder(path: string): Promise<FileEntry[]> {
  try {
    const names = await files.list(path);
    return (await Promise.all(names.map((name) => entryAt(`${path}/${name}`, name)))).flat();
  } catch (cause) {
    log.warn('Failed to read folder', { path }, cause);
    return [];
  }
}

async function readRoots(): Promise<FileEntry[]> {
  const entries = await Promise.all([...ROOTS].map(([path, name]) => entryAt(path, name)));
  return entries
    .flat()
    .map((entry) => ({ ...entry, isRoot: true }))
    .reverse();
}

/** The roots for no path. */
export const listFolder = async (path: string): Promise<FileEntry[]> =>
  path ? inOrder(await readFolder(path)) : readRoots();

/** What the libraries for pictures call the folders of what they keep. */
const PICTURE_FOLDERS = ['image_manager_disk_cache', 'image_cache', 'SDImageCache', 'ImageCache'];

export async function readPicturesRoom(): Promise<number> {
  const entries = (await Promise.all([files.cachesPath, files.documentsPath].map(readFolder))).flat();
  return entries
    .filter(({ isFolder, name }) => isFolder && PICTURE_FOLDERS.some((mark) => name.includes(mark)))
    .reduce((sum, { size }) => sum + size, 0);
}

async function findBelow(
  path: string,
  test: (entry: FileEntry) => boolean,
  signal: AbortSignal | undefined,
  depth = 1,
): Promise<FileEntry[]> {
  if (signal?.aborted || depth > MAX_DEPTH) return [];
  const found: FileEntry[] = [];
  for (const entry of await readFolder(path)) {
    if (test(entry)) found.push(entry);
    if (entry.isFolder) found.push(...(await findBelow(entry.path, test, signal, depth + 1)));
  }
  return found;
}

export async function searchFiles(query: string, signal: AbortSignal): Promise<FileEntry[]> {
  const sought = query.toLowerCase();
  const found: FileEntry[] = [];
  for (const path of ROOTS.keys()) {
    found.push(...(await findBelow(path, ({ name }) => name.toLowerCase().includes(sought), signal)));
  }
  return inOrder(found);
}

/** A folder also goes by what lies in it. */
export async function canDelete(entry: FileEntry): Promise<boolean> {
  if (entry.isRoot || isProtected(entry)) return false;
  return !entry.isFolder || (await findBelow(entry.path, isProtected, undefined)).length === 0;
}

/** The path as a developer knows it, whatever the phone calls its folders. */
export function shortPath(path: string): string {
  const root = [...ROOTS.keys()].find((folder) => path.startsWith(folder));
  return root ? `${ROOTS.get(root)}${path.slice(root.length)}` : path;
}
