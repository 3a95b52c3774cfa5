/**
 * Makes the page of a message ready to be shown, as a file beside the one that was fetched: from there a web view
 * reaches the page's pictures and scripts on every phone, which it doesn't for a page that is handed over as text.
 */
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { fileNameOf } from '@/core/files/fileNames';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { generateShortId } from '@/core/util/ids';
import { getField } from '@/core/util/objects';
import { files } from '@/platform/files';
import { fileExists } from '@/remote/transfer/fileOperations';
import { MESSAGE_CONSTANTS } from '../store/messageError';
import { buildMessageConstants, fileFolderOf, type PageFrame, sharedFolder } from './constants';
import { filesOf, isHere } from './pageFiles';
import { isRemote, type PageSource } from './pageSource';
import { getPagePath, getShownPath } from './paths';
import { placeFiles, renderPage } from './template';

const { HTML_SIZE_THRESHOLD } = MESSAGE_CONSTANTS.VALIDATION;
const MEGABYTE = 1_048_576;
const log = logger('MessagePages');

interface BuiltPage {
  /** A file of the phone. */
  readonly address: string;
  /** Some of its files are still with the server. */
  readonly isIncomplete: boolean;
}

/** Brands learn which of their pages are too heavy for phones. Nobody waits for that. */
function reportSize({ messageId, part }: PageSource, path: string, fileSizeBytes: number): void {
  const services = getPartyServices();
  const settings = services.settingsService.getAppSettings('message');
  const thresholdMB = getField(settings, 'oversizedContentThresholdMB', 'number') ?? 2;
  if (getField(settings, 'oversizedContentWarning', 'flag') === false || fileSizeBytes <= thresholdMB * MEGABYTE)
    return;
  const fileSizeMB = Math.round((fileSizeBytes / MEGABYTE) * 100) / 100;
  const facts = { messageId, type: part, fileSizeBytes, fileSizeMB, thresholdMB };
  const news = { ...facts, threshold: thresholdMB * MEGABYTE, path, source: EventSource.SYSTEM };
  globalEventEmitter.emit(Events.MESSAGE_OVERSIZED_CONTENT, news, 'MessagePages');
  services.appEventRepository
    .create({ object: 'message', action: 'oversized', data: facts })
    .catch((cause: unknown) => log.warn('A heavy page was not reported', {}, cause));
}

async function readConstants(source: PageSource, frame: PageFrame) {
  const card = source.cardId ? await getPartyServices().cardRepository.findById(source.cardId) : null;
  return buildMessageConstants(source, frame, card?.masterId);
}

/** Null when the page is not on the phone and can't be fetched now. `name` is that of the finished file. */
export async function buildPage(source: PageSource, frame: PageFrame, name: string): Promise<BuiltPage | null> {
  const path = getPagePath(source, source.url);
  const finished = getShownPath(source, name);
  if (!path || !finished) return null;
  if (!(await fileExists(path))) await getPartyServices().messageResourceService.fetchPages([source]);
  if (!(await fileExists(path))) return null;

  const size = await files.size(path);
  reportSize(source, path, size);
  if (size > HTML_SIZE_THRESHOLD) return { address: `file://${path}`, isIncomplete: false };

  const staysRemote = isRemote(source);
  const [, ...others] = filesOf(source);
  const here = await Promise.all(others.map((file) => !staysRemote && isHere(file)));
  const addresses = new Map(
    others.map((file, index) => [fileNameOf(file.uri), here[index] ? `file://${file.path}` : file.uri]),
  );
  const constants = await readConstants(source, frame);
  const base = staysRemote ? source.url.replace(/[^/]*(?:[?#].*)?$/s, '') : undefined;
  const page = renderPage(await files.read(path, 'utf8'), constants, base);
  // Whole or not at all: a web view may be reading the last one.
  const partial = `${finished}.${generateShortId()}.part`;
  await files.write(partial, placeFiles(page, [fileFolderOf(source), sharedFolder], addresses), 'utf8');
  await files.move(partial, finished);
  const isIncomplete = !staysRemote && here.includes(false);
  return { address: `file://${finished}`, isIncomplete };
}
