/**
 * The pages of messages as they are shown: filled for the person, the language and the screen. They are made once,
 * before they are needed where that can be known, and found again at once.
 *
 * A page stays as long as everything that it is made of: what a person does with a message, such as reading it,
 * changes the record but not the page.
 */
import { getAppScheme } from '@/applets/constants/appletConstants';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import type { Message } from '@/data/records/message';
import { files } from '@/platform/files';
import { fileExists, removeDirectory } from '@/remote/transfer/fileOperations';
import { buildPage } from './pages/buildPage';
import { type PageFrame, wholeScreen } from './pages/constants';
import { filesOf, isHere } from './pages/pageFiles';
import { type PageSource, readPageSource } from './pages/pageSource';
import { getMessagesRoot, type MessagePart } from './pages/paths';
import { currentSession } from './store/session';

const log = logger('MessageHTMLCache');

export interface MessagePage {
  readonly address: string;
  /** Another one for another content. */
  readonly version: string;
}

interface Entry {
  readonly version: string;
  readonly making: Promise<MessagePage | null>;
  page?: MessagePage;
}

const versionOf = (
  { messageId: _id, templateId: _template, cardId: _card, ...content }: PageSource,
  frame: PageFrame,
) => JSON.stringify([content, frame, globalI18nManager.getCurrentLanguage(), getAppScheme()]);

/** One page for each width: lists on a tablet are not as wide as the screen. */
const nameOf = ({ part }: PageSource, { width }: PageFrame): string =>
  part === 'body' ? 'shown.html' : `shown-${Math.round(width)}.html`;

const keyOf = (source: PageSource, frame: PageFrame): string =>
  `${source.messageId}/${source.part}/${nameOf(source, frame)}`;

class MessageHTMLCache {
  private readonly made = new Map<string, Entry>();
  private session = currentSession();

  /** Those of the person who is signed in now. */
  private get entries(): Map<string, Entry> {
    if (this.session !== currentSession()) this.made.clear();
    this.session = currentSession();
    return this.made;
  }

  /** What has to change before the message's page is another one; null when it has none. */
  versionFor(message: Message, part: MessagePart, frame: PageFrame): string | null {
    const source = readPageSource(message, part);
    return source && versionOf(source, frame);
  }

  /** The page if it is ready. */
  find(message: Message, part: MessagePart, frame: PageFrame): MessagePage | null {
    const source = readPageSource(message, part);
    const entry = source && this.entries.get(keyOf(source, frame));
    return entry?.version === (source && versionOf(source, frame)) ? (entry?.page ?? null) : null;
  }

  /** The page, made if need be. Null when it can't be made now; never fails. */
  async prepare(message: Message, part: MessagePart, frame: PageFrame): Promise<MessagePage | null> {
    const source = readPageSource(message, part);
    if (!source) return null;
    const key = keyOf(source, frame);
    const version = versionOf(source, frame);
    const known = this.entries.get(key);
    if (known?.version === version) return known.making;
    const session = currentSession();
    // One after the other, since both are written to the same place.
    const entry: Entry = {
      version,
      making: (known?.making ?? Promise.resolve()).then(() => this.make(entry, source, frame, session)),
    };
    this.entries.set(key, entry);
    const page = await entry.making;
    if (!page && this.entries.get(key) === entry) this.entries.delete(key);
    return page;
  }

  prefetchBody(message: Message): Promise<MessagePage | null> {
    return this.prepare(message, 'body', wholeScreen());
  }

  prefetchCover(message: Message, width: number): Promise<MessagePage | null> {
    return this.prepare(message, 'cover', { ...wholeScreen(), width });
  }

  /** The message's pages are made anew when they are next asked for. */
  forget(messageId: string): void {
    for (const key of [...this.entries.keys()]) if (key.startsWith(`${messageId}/`)) this.entries.delete(key);
  }

  /** Whether the files are still there has to be asked anew. */
  clear(): void {
    this.entries.clear();
  }

  private async make(entry: Entry, source: PageSource, frame: PageFrame, session: symbol): Promise<MessagePage | null> {
    const { version } = entry;
    try {
      const built = await buildPage(source, frame, nameOf(source, frame));
      if (!built) return null;
      if (session !== currentSession()) {
        await removeDirectory(built.address.replace('file://', ''));
        return null;
      }
      const page = { address: built.address, version };
      entry.page = page;
      if (built.isIncomplete) void this.complete(entry, source, keyOf(source, frame));
      return page;
    } catch (cause) {
      log.warn(`Processing failed: ${source.messageId}`, {}, cause);
      return null;
    }
  }

  /** The next time the page comes with all its pictures, also without a network. */
  private async complete(entry: Entry, source: PageSource, key: string): Promise<void> {
    try {
      await getPartyServices().messageResourceService.fetchPages([source], { all: true });
      const here = await Promise.all(filesOf(source).map(isHere));
      if (here.every(Boolean) && this.entries.get(key) === entry) this.entries.delete(key);
    } catch (cause) {
      log.warn('A page stays without its pictures', { messageId: source.messageId }, cause);
    }
  }
}

export const messageHTMLCache = new MessageHTMLCache();

/** How much room the files of messages take, in bytes. */
export const readMessagesRoom = async (): Promise<number> => (await files.inspect(getMessagesRoot()))?.size ?? 0;

/** The system may empty the folder while the app is away. Until the returned function is called. */
export const followMessageFiles = (bus: EventBus): (() => void) =>
  bus.on(Events.APP_FOREGROUNDED, () => {
    fileExists.invalidatePattern(getMessagesRoot());
    messageHTMLCache.clear();
  });
