/** The files that a page needs, and whether they are on the phone. */

import { logger } from '@/core/log/logger';
import { cacheStorage } from '@/core/storage/stores';
import { withoutQuery } from '@/core/util/url';
import { fileExists } from '@/remote/transfer/fileOperations';
import type { PageSource } from './pageSource';
import { getMessagesRoot, getPagePath, getResourcePath } from './paths';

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

export function noteOrigin({ path, uri, isShared }: PageFile): void {
  if (isShared) cacheStorage.set(originKey(path), uri);
}

export const isHere = async ({ path, uri, isShared }: PageFile): Promise<boolean> =>
  (await fileExists(path)) && (!isShared || cacheStorage.getString(originKey(path)) === uri);
