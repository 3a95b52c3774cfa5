/** The files that a page needs, and whether they are on the phone. */

import { fileNameOf } from '@/core/files/fileNames';
import { logger } from '@/core/log/logger';
import { cacheStorage } from '@/core/storage/stores';
import { withoutQuery } from '@/core/util/url';
import { fileExists, layFile } from '@/remote/transfer/fileOperations';
import type { PageSource } from './pageSource';
import { folderNameOf, getFormerRoot, getMessagesRoot, getPagePath, getResourcePath, SHARED_FOLDER } from './paths';

export interface PageFile {
  readonly uri: string;
  readonly path: string;
  /** Other messages of the sender use it, too. */
  readonly isShared: boolean;
  /** The page itself, whatever its address ends with. */
  readonly isPage: boolean;
}

const log = logger('MessageResourceService');

/** The page itself comes first. */
export function filesOf(source: PageSource): PageFile[] {
  const page = { uri: source.url, path: getPagePath(source, source.url), isShared: false, isPage: true };
  const others = source.files.map(({ uri, shared }) => ({
    uri,
    path: getResourcePath(source, uri, shared),
    isShared: shared,
    isPage: false,
  }));
  return [page, ...others].flatMap((file) => {
    if (file.path) return { ...file, path: file.path };
    log.warn('The address names no file', { uri: withoutQuery(file.uri) });
    return [];
  });
}

/** Under another address the same path holds another version. */
const originKey = (path: string): string => `message-shared:${path.replace(`${getMessagesRoot()}/`, '')}`;
const FORMER = ' (former)';
const formerOriginKey = (name: string): string => `message-shared:${name}`;

/**
 * Earlier versions have kept pages elsewhere. They move once, so that there is something to read without a network. Into
 * the folder that all shared anybody could write: those files serve until they have been fetched anew.
 */
export async function takeOver(source: PageSource): Promise<void> {
  const former = getFormerRoot();
  if (!(await fileExists(former))) return;
  const name = folderNameOf(source.messageId, source.updatedAt);
  for (const { path, uri, isShared } of filesOf(source)) {
    const file = fileNameOf(path);
    if (!isShared) await layFile(`${former}/${name}${path.slice(path.indexOf(`/${name}/`) + name.length + 1)}`, path);
    else if (cacheStorage.getString(formerOriginKey(file)) === uri) {
      await layFile(`${former}/${SHARED_FOLDER}/resources/${file}`, path);
      cacheStorage.set(originKey(path), uri + FORMER);
    }
  }
}

export function noteOrigin({ path, uri, isShared }: PageFile): void {
  if (isShared) cacheStorage.set(originKey(path), uri);
}

export const isHere = async ({ path, uri, isShared }: PageFile): Promise<boolean> =>
  (await fileExists(path)) &&
  (!isShared || [uri, uri + FORMER].includes(cacheStorage.getString(originKey(path)) ?? ''));

/** Whether there is nothing newer to be had for it. */
export const isSettled = async (file: PageFile): Promise<boolean> =>
  (await isHere(file)) && !cacheStorage.getString(originKey(file.path))?.endsWith(FORMER);
