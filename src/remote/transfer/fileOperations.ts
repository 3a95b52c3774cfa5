/** Loads, writes, shares and removes files for the rest of the app. */

import { messageOr } from '@/core/errors/caught';
import { isFileName } from '@/core/files/fileNames';
import { logger } from '@/core/log/logger';
import { generateShortId } from '@/core/util/ids';
import type { Address } from '@/platform/address';
import { appState } from '@/platform/appState';
import { files } from '@/platform/files';
import { shareOut } from '@/platform/share';
import { DISMISSED } from '@/platform/share/types';
import { FileExistenceCache } from './fileExistence';

const OK = 200;

type Encoding = 'utf8' | 'base64';

interface DownloadResult {
  success: boolean;
  path?: string;
  progress?: { bytesWritten: number; contentLength: number };
  error?: string;
}

interface WriteResult {
  /** Empty after a failure. */
  path: string;
  success: boolean;
  error?: string;
}

interface FileContents {
  /** Where to write; a folder for temporary files without it. */
  path?: string;
  fileName?: string;
  contents?: string;
  encoding?: Encoding;
}

interface ShareFileRequest extends FileContents {
  /** Shared when there are no contents. */
  url?: string;
}

type ShareFileResult = { success: true; method: string } | { success: false; dismissed: true };

const log = logger('FileOps');

/** Names of files come from outside: this folder has nothing else in it, and goes with the person. */
const downloadsFolder = (): string => `${files.temporaryPath}/Downloads`;

/** Apps that get the address of a file read its escapes, and would be led elsewhere by these. */
const LEADS_ON = /%(?:2f|5c|00)|^(?:\.|%2e){2}$/i;

/** As an answer has named it before. */
export function isDownload(path: string): boolean {
  const folder = `${downloadsFolder()}/`;
  const name = path.slice(folder.length);
  return path.startsWith(folder) && isFileName(name) && !LEADS_ON.test(name);
}

function downloadNamed(name = ''): string {
  const path = `${downloadsFolder()}/${name}`;
  if (!isDownload(path)) throw new Error(`Invalid file name: ${name}`);
  return path;
}

export const clearDownloads = (): Promise<void> => files.delete(downloadsFolder());

const ensurePath = (target: string): Promise<void> => files.makeFolder(target.slice(0, target.lastIndexOf('/')));

/**
 * Loads an address into a file. The file appears when it is complete and the server has answered
 * with 200; until then, and after a failure, an older one stays. Never throws.
 */
export async function downloadFile({ url, path }: { url: Address; path?: string }): Promise<DownloadResult> {
  let partial = '';
  try {
    const target = path || downloadNamed(url.split(/\/|%2f/i).at(-1));
    partial = `${target}.${generateShortId()}.part`;
    await ensurePath(target);
    const { statusCode, bytesWritten } = await files.download({
      url,
      path: partial,
      background: appState.current === 'background',
      discretionary: true,
    });
    const success = statusCode === OK;
    if (success) await files.move(partial, target);
    else await removeDirectory(partial);
    log.debug('system.download', { path: target });
    return { success, path: target, progress: { bytesWritten, contentLength: bytesWritten } };
  } catch (cause) {
    log.debug('system.download.err', {}, cause);
    if (partial) await removeDirectory(partial);
    return { success: false, error: messageOr(cause, 'Download failed') };
  }
}

/** Never throws. */
export async function writeFile({ path, fileName, contents = '', encoding }: FileContents): Promise<WriteResult> {
  try {
    const target = path || downloadNamed(fileName);
    await writeTo(target, contents, encoding);
    log.debug('system.writefile', { path: target });
    return { path: target, success: true };
  } catch (cause) {
    log.debug('system.writefile.err', {}, cause);
    return { path: '', success: false, error: messageOr(cause, 'Write operation failed') };
  }
}

async function writeTo(target: string, contents: string, encoding: Encoding = 'utf8'): Promise<void> {
  await ensurePath(target);
  await files.write(target, contents, encoding);
}

/** Offers contents, as a file that is gone afterwards, or an address to other apps. */
export async function shareFile({
  contents,
  url,
  fileName,
  path,
  encoding,
}: ShareFileRequest): Promise<ShareFileResult> {
  const written = contents ? path || downloadNamed(fileName) : null;
  try {
    if (written && contents) await writeTo(written, contents, encoding);
    const shared = written ? `file://${written}` : url;
    if (!shared) throw new Error('Either contents or url must be provided');
    const { message } = await shareOut({ url: shared });
    return { success: true, method: message ? message.slice(message.lastIndexOf('.') + 1) : 'unknown' };
  } catch (cause) {
    if (cause instanceof Error && cause.message === DISMISSED) return { success: false, dismissed: true };
    throw cause;
  } finally {
    if (written) await removeDirectory(written);
  }
}

/** Removes a file, or a folder with all it holds. Never throws. */
export async function removeDirectory(path: string): Promise<void> {
  try {
    await files.delete(path);
  } catch (cause) {
    log.debug('file.remove.err', {}, cause);
  }
}

const existence = new FileExistenceCache();

async function askFileSystem(path: string): Promise<boolean> {
  try {
    return await files.exists(path);
  } catch {
    return false;
  }
}

/**
 * Whether there is a file or folder. The answer is remembered, "no" as well: whoever makes or
 * removes files calls `invalidate`. With `skipCache` the file system is asked.
 */
export const fileExists = Object.assign(
  (path: string, { skipCache }: { skipCache?: boolean } = {}): Promise<boolean> =>
    skipCache ? askFileSystem(path) : existence.check(path),
  {
    invalidate: (path: string): void => existence.invalidate(path),
    invalidatePattern: (pattern: string | RegExp): void => existence.invalidatePattern(pattern),
    clear: (): void => existence.clear(),
  },
);
