/**
 * Keeps the pages of messages and the files that they use on the phone, so that a message opens at once and
 * without a network.
 */

import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { SharedRuns } from '@/core/util/sharedRuns';
import { withoutQuery } from '@/core/util/url';
import type { Message } from '@/data/records/message';
import { addressOf } from '@/platform/address';
import { files } from '@/platform/files';
import { downloadFile, fileExists, removeDirectory } from '@/remote/transfer/fileOperations';
import { filesOf, isHere, noteOrigin, type PageFile } from './pageFiles';
import { type PageSource, readPageSource } from './pageSource';
import { folderNameOf, getMessagesRoot, isFolderOf, type MessagePart, SHARED_FOLDER } from './paths';

const EMITTER = 'MessageResourceService';
const log = logger(EMITTER);
const BATCH = 10;

interface FetchOptions {
  /** With pictures and all else that a page can begin without. */
  readonly all?: boolean;
}

/** A page waits longest for what it has in common with others and for its scripts. */
const WAVES: ReadonlyArray<(file: PageFile) => boolean> = [
  ({ isShared }) => isShared,
  ({ uri }) => /\.js(?:[?#]|$)/i.test(uri),
  ({ uri, isPage }) => isPage || /\.html?(?:[?#]|$)/i.test(uri),
];

export class MessageResourceService {
  private readonly downloads = new SharedRuns<boolean>();
  private hasEnded = false;

  constructor(private readonly bus: EventBus) {}

  dispose(): void {
    this.hasEnded = true;
  }

  /** Fetches what the messages lack, and answers how many files came. What fails is tried again at the next chance. */
  fetchResources(messages: readonly Message[], options?: FetchOptions): Promise<{ count: number }> {
    const parts: readonly MessagePart[] = ['cover', 'body'];
    return this.fetchPages(
      messages.flatMap((message) => parts.flatMap((part) => readPageSource(message, part) ?? [])),
      options,
    );
  }

  async fetchPages(sources: readonly PageSource[], { all = false }: FetchOptions = {}): Promise<{ count: number }> {
    const wanted = await Promise.all(
      sources.map(async (source) => {
        const missing = await Promise.all(filesOf(source).map(async (file) => ((await isHere(file)) ? [] : [file])));
        return { source, missing: missing.flat() };
      }),
    );
    // Two addresses can have one path, and two downloads must not write one file: the first one counts.
    const single = [...new Map(wanted.flatMap(({ missing }) => missing).map((file) => [file.path, file])).values()];
    const arrived = new Set<string>();
    let left = single;
    for (const belongs of [...WAVES, () => all]) {
      const wave = left.filter(belongs);
      left = left.filter((file) => !belongs(file));
      for (let start = 0; start < wave.length; start += BATCH) {
        const batch = wave.slice(start, start + BATCH);
        const outcomes = await Promise.all(batch.map((file) => this.download(file)));
        for (const [index, { path }] of batch.entries()) if (outcomes[index]) arrived.add(path);
      }
    }
    if (this.hasEnded) return { count: 0 };
    for (const { source, missing } of wanted) {
      const first = missing.find(({ path }) => arrived.has(path));
      if (first) this.announce(source, first.path);
    }
    return { count: arrived.size };
  }

  /** The message is gone. Never fails. */
  removeMessageResources(messageId: string): Promise<unknown> {
    return this.removeWhere((name) => isFolderOf(messageId, name));
  }

  /** Removes the folders of messages, and of versions, that are not there any more. Answers how many. */
  async sweepOrphanResources(messages: readonly Message[]): Promise<number> {
    const kept = new Set(messages.map(({ id, when }) => folderNameOf(id, when?.rsrcUpdated?.getTime() ?? 0)));
    return this.removeWhere((name) => name !== SHARED_FOLDER && !kept.has(name));
  }

  private async removeWhere(isUnwanted: (folder: string) => boolean): Promise<number> {
    const root = getMessagesRoot();
    let count = 0;
    for (const sender of await files.list(root).catch(() => [])) {
      const names = await files.list(`${root}/${sender}`).catch(() => []);
      const unwanted = names.filter(isUnwanted);
      count += unwanted.length;
      // What its messages had in common goes with the last one.
      const isLast = unwanted.length > 0 && names.every((name) => name === SHARED_FOLDER || unwanted.includes(name));
      for (const folder of isLast ? [sender] : unwanted.map((name) => `${sender}/${name}`)) {
        await removeDirectory(`${root}/${folder}`);
        fileExists.invalidatePattern(`${root}/${folder}/`);
      }
    }
    return count;
  }

  private announce({ messageId, part }: PageSource, path: string): void {
    const news = { messageId, type: part, path, source: EventSource.SYSTEM };
    this.bus.emit(Events.MESSAGE_RESOURCES_READY, news, EMITTER);
  }

  private download(file: PageFile): Promise<boolean> {
    const { uri, path } = file;
    return this.downloads.run(path, async () => {
      const { success } = this.hasEnded ? { success: false } : await downloadFile({ url: addressOf(uri), path });
      if (this.hasEnded) {
        // The person has signed out meanwhile, and what they were sent has been removed.
        if (success) await removeDirectory(path);
        return false;
      }
      fileExists.invalidate(path);
      if (success) noteOrigin(file);
      else log.warn('downloadResources.failed', { uri: withoutQuery(uri) });
      return success;
    });
  }
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.MESSAGE_RESOURCES_READY]: { messageId: string; type: MessagePart; path: string };
  }
}

declare module '@/core/services' {
  interface PartyServices {
    messageResourceService: MessageResourceService;
  }
}
