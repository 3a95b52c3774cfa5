/**
 * Where the files of messages lie, in the app's folder for what can be fetched again. Its folder for temporary files
 * would do for less: a phone empties that while the app is closed, and then there is nothing to read on a plane.
 *
 *     letters/<sender>/<message and its version>/html/<part>/<language>/<page>
 *     letters/<sender>/<message and its version>/resources/<part>/<language>/<file>
 *     letters/<sender>/shared/resources/<file>
 *
 * A page that the server has changed gets a folder of its own, so that no old file is taken for a new one. Ids,
 * languages and addresses come from outside: one that would lead out of its folder has no path, and no sender's leads
 * to the files of another.
 */
import { fileNameOf, isFileName } from '@/core/files/fileNames';
import { files } from '@/platform/files';

/** What a message shows in a list, and what it opens. */
export type MessagePart = 'cover' | 'body';

export const SHARED_FOLDER = 'shared';

const inCaches = (name: string): string => `${files.cachesPath.replace(/\/$/, '')}/${name}`;

export const getMessagesRoot = (): string => inCaches('letters');
/** Where former versions have kept them. Nothing is read there any more. */
export const getFormerRoot = (): string => inCaches('messages');

/** All that a page may read: the folder of its sender. */
export const readableFrom = (page: string): string => /^.*\/letters\/[^/]+/.exec(page)?.[0] ?? page;

const VERSION_MARK = '.';

/** The folder's name; `updatedAt` is when the server last changed the pages. */
export const folderNameOf = (messageId: string, updatedAt: number): string =>
  updatedAt > 0 ? `${messageId}${VERSION_MARK}${updatedAt}` : messageId;

export const isFolderOf = (messageId: string, name: string): boolean =>
  name === messageId || name.startsWith(`${messageId}${VERSION_MARK}`);

interface FilePlace {
  /** The card that it came to, or whoever writes to people without one. */
  readonly sender: string;
  readonly messageId: string;
  readonly part: MessagePart;
  readonly language: string;
  readonly updatedAt: number;
}

function pathOf(kind: 'html' | 'resources', place: FilePlace, ...names: readonly string[]): string | null {
  const { sender, messageId, part, updatedAt } = place;
  if (messageId === SHARED_FOLDER || ![sender, messageId, ...names].every(isFileName)) return null;
  return [getMessagesRoot(), sender, folderNameOf(messageId, updatedAt), kind, part, ...names].join('/');
}

const inLanguage = ({ language }: FilePlace, name: string): string[] => [...(language ? [language] : []), name];

export const getPagePath = (place: FilePlace, address: string): string | null =>
  pathOf('html', place, ...inLanguage(place, fileNameOf(address)));

/** The page as it is shown. From here the paths by which pages name their files lead to them. */
export const getShownPath = (place: FilePlace, name: string): string | null => pathOf('html', place, name);

export function getResourcePath(place: FilePlace, address: string, isShared: boolean): string | null {
  const name = fileNameOf(address);
  if (!isShared) return pathOf('resources', place, ...inLanguage(place, name));
  const isPlace = [place.sender, name].every(isFileName);
  return isPlace ? `${getMessagesRoot()}/${place.sender}/${SHARED_FOLDER}/resources/${name}` : null;
}
