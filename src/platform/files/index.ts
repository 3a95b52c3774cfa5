/**
 * The library's older interface: the newer one fails a download whose status is not a good
 * one, and hides the status.
 */
import * as FileSystem from 'expo-file-system/legacy';
import type { Files } from './types';

const toPath = (uri: string | null): string =>
  decodeURIComponent(uri ?? '')
    .replace(/^file:\/\//, '')
    .replace(/\/$/, '');

/** An iPhone moves the app's folders when the app is updated: what was stored before names the old place. */
const HOME = /\/Containers\/Data\/Application\/[^/]+\//;
const home = HOME.exec(FileSystem.documentDirectory ?? '')?.[0];

/** Encoded piece by piece: a "?" or "#" in a file's name would otherwise end its path. */
function toUri(path: string): string {
  const uri = path.startsWith('file://') ? path : `file://${path.split('/').map(encodeURIComponent).join('/')}`;
  return home ? uri.replace(HOME, home) : uri;
}

const cachesPath = toPath(FileSystem.cacheDirectory);

async function sizeOf(path: string): Promise<number> {
  const info = await FileSystem.getInfoAsync(toUri(path));
  if (!info.exists) throw new Error(`No such file: ${path}`);
  return info.size;
}

export const files: Files = {
  documentsPath: toPath(FileSystem.documentDirectory),
  cachesPath,
  // There at any time, unlike a folder below it.
  temporaryPath: cachesPath,
  exists: async (path) => (await FileSystem.getInfoAsync(toUri(path))).exists,
  size: sizeOf,
  inspect: async (path) => {
    const info = await FileSystem.getInfoAsync(toUri(path));
    if (!info.exists) return null;
    // The library counts seconds.
    return { isFolder: info.isDirectory, size: info.size, modifiedAt: new Date(info.modificationTime * 1000) };
  },
  makeFolder: (path) => FileSystem.makeDirectoryAsync(toUri(path), { intermediates: true }),
  list: (path) => FileSystem.readDirectoryAsync(toUri(path)),
  read: (path, encoding) => FileSystem.readAsStringAsync(toUri(path), { encoding }),
  write: (path, content, encoding) => FileSystem.writeAsStringAsync(toUri(path), content, { encoding }),
  move: (from, to) => FileSystem.moveAsync({ from: toUri(from), to: toUri(to) }),
  copy: (from, to) => FileSystem.copyAsync({ from: toUri(from), to: toUri(to) }),
  delete: (path) => FileSystem.deleteAsync(toUri(path), { idempotent: true }),
  download: async ({ url, path, background }) => {
    const { BACKGROUND, FOREGROUND } = FileSystem.FileSystemSessionType;
    const sessionType = background ? BACKGROUND : FOREGROUND;
    const transfer = FileSystem.createDownloadResumable(url, toUri(path), { sessionType });
    try {
      const result = await transfer.downloadAsync();
      if (!result) throw new Error('Download cancelled');
      return { statusCode: result.status, bytesWritten: await sizeOf(path) };
    } finally {
      // Ends the library's own listening for progress, which outlives the transfer.
      void transfer.cancelAsync();
    }
  },
  toUri,
};
