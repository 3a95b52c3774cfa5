/**
 * Keeps the pages of applets, and the files that they need, on the phone, so that they open at once
 * and without a network.
 *
 * An applet's new version gathers beside the old one and takes its place when it is complete: until
 * then, and also while the phone is offline, the old one opens. An applet that has nothing yet is
 * written in place, since a page that lacks a picture is better than none. What fails to load is
 * tried again at the next chance.
 */

import { toAppError } from '@/core/errors/appError';
import { APPLET } from '@/core/errors/codes';
import { EventSource, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { logger } from '@/core/log/logger';
import { cacheStorage } from '@/core/storage/stores';
import { SharedRuns } from '@/core/util/sharedRuns';
import { type Address, addressOf } from '@/platform/address';
import { type AppletEnvelope, appletOfWidget } from '../appletEnvelope';
import { appletStorage } from './activeApplets';
import {
  digest,
  fingerprintOf,
  getAppletFolder,
  getAppletHtmlPath,
  getPageFolder,
  getProgramsRoot,
  getResourcePath,
  getUpdatesFolder,
  originKey,
} from './paths';

const EMITTER = 'AppletResourceService';
const log = logger(EMITTER);
const BATCH = 10;

/** A widget's applet; null when the widget has lost it. */
interface AppletEntry {
  readonly key: string;
  readonly applet: AppletEnvelope | null;
}

interface AppletFileOperations {
  exists: ((path: string, options: { skipCache: boolean }) => Promise<boolean>) & {
    invalidate(path: string): void;
    invalidatePattern(pattern: string): void;
  };
  download(request: { url: Address; path: string }): Promise<{ success: boolean }>;
  removeDirectory(path: string): Promise<void>;
  move(from: string, to: string): Promise<void>;
  list(path: string): Promise<string[]>;
}

interface OwnCard {
  readonly masterId?: string | null;
}

/** Whose cards decide which applets stay. */
interface AppletOwners {
  readonly personService: { getPersonId(): string };
  readonly cardRepository: {
    findByPersonId(personId: string): Promise<readonly OwnCard[]>;
    find(): Promise<readonly OwnCard[]>;
  };
  readonly cardMasterRepository: {
    findByIds(
      ids: readonly string[],
    ): Promise<ReadonlyArray<{ readonly id: string; readonly widgets: Iterable<WidgetWithApplet> }>>;
  };
}

interface WidgetWithApplet {
  readonly kind: string;
  readonly key: string;
}

interface WantedFile {
  readonly uri: string;
  /** Null for an address that names no place for its file. */
  readonly path: string | null;
  readonly isShared: boolean;
}

const isScript = ({ uri }: WantedFile): boolean => /\.m?js(?:[?#]|$)/i.test(uri);

/** Shared files and scripts are waited for longest by a page, so they come first. */
const WAVES: ReadonlyArray<(file: WantedFile) => boolean> = [
  ({ isShared }) => isShared,
  isScript,
  ({ uri }) => /\.html?(?:[?#]|$)/i.test(uri),
  () => true,
];

export class AppletResourceService {
  private readonly running = new SharedRuns<number>();
  private readonly recomputing = new SharedRuns<void>();
  private readonly reported = new Set<string>();

  constructor(
    private readonly files: AppletFileOperations,
    private readonly owners: AppletOwners,
  ) {}

  /** Answers how many files came. An applet that somebody else is fetching already is only waited for. */
  async fetchResources(entries: readonly AppletEntry[]): Promise<{ count: number }> {
    const language = globalI18nManager.getCurrentLanguage();
    let count = 0;
    for (const { key: widgetKey, applet } of entries) {
      if (!applet) continue;
      let isOurs = false;
      const run = this.running.run(applet.key, () => {
        isOurs = true;
        return this.fetchApplet(widgetKey, applet, language);
      });
      try {
        const fetched = await run;
        if (isOurs) count += fetched;
      } catch (cause) {
        if (isOurs) log.error('processWidget.failed', { widgetKey, appletKey: applet.key }, toAppError(cause));
      }
    }
    return { count };
  }

  /** Whether all files of just this version are here. */
  hasCompleteSlice(applet: AppletEnvelope, language: string): Promise<boolean> {
    return this.areHere(this.filesOf(applet, language, getAppletFolder(applet.key)));
  }

  /** Whether the page that `findPage` answers has its scripts: it can do without a picture, but not without them. */
  async hasScripts(applet: AppletEnvelope, language: string): Promise<boolean> {
    const files = this.filesOf(applet, language, getAppletFolder(applet.key));
    // The version before has come whole, or as far as it ever will.
    const isOlder = !(await this.isHere(getAppletHtmlPath(applet, language)));
    return isOlder || this.areHere(files.filter(isScript));
  }

  /** The page to open: the applet's own, or that of the version before it as long as only that is here. */
  async findPage(applet: AppletEnvelope, language: string): Promise<string | null> {
    const page = getAppletHtmlPath(applet, language);
    const folder = getAppletFolder(applet.key);
    if (!page || !folder || (await this.isHere(page))) return page;
    try {
      const pages = getPageFolder(folder, language);
      const [older] = (await this.files.list(pages)).filter((name) => !name.endsWith('.part'));
      return older ? `${pages}/${older}` : null;
    } catch {
      return null;
    }
  }

  /** Finds out which applets the person's cards use; the files of others go, those that are new come. */
  recomputeActive(): Promise<void> {
    return this.recomputing.run('', async () => {
      const used = await this.findUsed();
      const dropped = appletStorage.replaceActive(new Set(used.keys()));
      await Promise.all(dropped.map((key) => this.removeAppletResources(key)));
      await this.removeProgramsBut(used);
      const missing = [...used.values()].filter(
        ({ applet }) => applet && appletStorage.get(applet.key) !== fingerprintOf(applet),
      );
      if (missing.length > 0) void this.fetchResources(missing);
    });
  }

  /** Never fails. */
  async removeAppletResources(appletKey: string): Promise<void> {
    for (const folder of [getAppletFolder(appletKey), getUpdatesFolder(appletKey)]) {
      if (folder) await this.removeFolder(folder);
    }
    appletStorage.delete(appletKey);
  }

  /** What a program's applets had in common goes with the last of them. */
  private async removeProgramsBut(used: ReadonlyMap<string, unknown>): Promise<void> {
    const root = getProgramsRoot();
    const programs = await this.files.list(root).catch(() => []);
    const isUsed = (program: string) => [...used.keys()].some((key) => key.startsWith(`${program}/`));
    for (const program of programs) if (!isUsed(program)) await this.removeFolder(`${root}/${program}`);
  }

  private async findUsed(): Promise<Map<string, AppletEntry>> {
    const { personService, cardRepository, cardMasterRepository } = this.owners;
    const personId = personService.getPersonId();
    // The person's own row can be the last to arrive. Until then, whose cards these are is plain all the same.
    const cards = await (personId ? cardRepository.findByPersonId(personId) : cardRepository.find());
    const masterIds = new Set(cards.flatMap(({ masterId }) => masterId || []));
    const masters = masterIds.size > 0 ? await cardMasterRepository.findByIds([...masterIds]) : [];
    return new Map(
      masters.flatMap(({ id, widgets }) =>
        [...widgets].flatMap((widget) => {
          const applet = widget.kind === 'applet' ? appletOfWidget(widget, id) : null;
          return applet ? [[applet.key, { key: widget.key, applet }] as const] : [];
        }),
      ),
    );
  }

  private async fetchApplet(widgetKey: string, applet: AppletEnvelope, language: string): Promise<number> {
    const { key } = applet;
    const folder = getAppletFolder(key);
    const fingerprint = fingerprintOf(applet);
    const stored = appletStorage.get(key);
    if (!folder || !fingerprint) return 0;
    if (!applet.body.html) {
      if (stored) await this.removeAppletResources(key);
      return 0;
    }
    const hasChanged = fingerprint !== stored;
    const updates = hasChanged && stored && (await this.findPage(applet, language)) ? getUpdatesFolder(key) : null;
    const target = updates ? `${updates}/${digest(fingerprint)}` : folder;
    if (hasChanged && !updates) await this.removeFolder(folder);

    const wanted = await this.findMissing(applet, language, target);
    const downloaded = await this.download(wanted);
    const isComplete = downloaded === wanted.length;
    if (!isComplete) {
      const counts = { downloadedCount: downloaded, totalRequested: wanted.length };
      log.warn('processWidget.partialFailure', { widgetKey, sliceId: key, ...counts });
    }
    if (updates) {
      if (!isComplete) return downloaded;
      await this.removeFolder(folder);
      await this.files.move(target, folder);
      await this.removeFolder(updates);
    }
    // Nothing came at all: the applet stays one that has yet to be fetched.
    if (isComplete || downloaded > 0) appletStorage.set(key, fingerprint);
    if (downloaded > 0 || updates) {
      const news = { widgetKey, appletKey: key, language, source: EventSource.SYSTEM };
      globalEventEmitter.emit(Events.APPLET_RESOURCES_READY, news, EMITTER);
    }
    return downloaded;
  }

  private filesOf(applet: AppletEnvelope, language: string, folder: string | null): WantedFile[] {
    const { html, resources } = applet.body;
    const page = html ? [{ uri: html, path: getAppletHtmlPath(applet, language, folder), isShared: false }] : [];
    const others = resources.map((resource) => ({
      uri: resource.uri,
      path: getResourcePath(resource, language, folder),
      isShared: resource.shared,
    }));
    return [...page, ...others];
  }

  private async findMissing(applet: AppletEnvelope, language: string, folder: string): Promise<WantedFile[]> {
    const wanted = this.filesOf(applet, language, folder);
    // Of two addresses with one path the first is fetched: two downloads must not write one file.
    const single = wanted.filter(
      ({ path }, index) => !path || wanted.findIndex((other) => other.path === path) === index,
    );
    const isMissing = await Promise.all(
      single.map(async ({ uri, path, isShared }) => {
        const isStale = isShared && path !== null && cacheStorage.getString(originKey(path)) !== uri;
        return isStale || !(await this.isHere(path));
      }),
    );
    return single.filter((_file, index) => isMissing[index]);
  }

  private async download(wanted: readonly WantedFile[]): Promise<number> {
    let left = wanted;
    let count = 0;
    for (const belongs of WAVES) {
      const wave = left.filter(belongs);
      left = left.filter((file) => !belongs(file));
      for (let start = 0; start < wave.length; start += BATCH) {
        const outcomes = await Promise.all(wave.slice(start, start + BATCH).map((file) => this.downloadOne(file)));
        count += outcomes.filter(Boolean).length;
      }
    }
    return count;
  }

  private async downloadOne({ uri, path, isShared }: WantedFile): Promise<boolean> {
    try {
      if (!path) throw new Error('The address names no file of an applet');
      const { success } = await this.files.download({ url: addressOf(uri), path });
      this.files.exists.invalidate(path);
      if (!success) this.report('download.failed', uri, path);
      else if (isShared) cacheStorage.set(originKey(path), uri);
      return success;
    } catch (cause) {
      this.report('download.error', uri, path, cause);
      return false;
    }
  }

  /** Once for each address: an applet is tried again and again. */
  private report(message: string, uri: string, path: string | null, cause?: unknown): void {
    if (this.reported.has(uri)) return;
    this.reported.add(uri);
    log.error(message, { code: APPLET.APPLET_RESOURCE_MISSING, uri, path }, cause);
  }

  private async areHere(files: readonly WantedFile[]): Promise<boolean> {
    return (await Promise.all(files.map(({ path }) => this.isHere(path)))).every(Boolean);
  }

  private async isHere(path: string | null): Promise<boolean> {
    return path !== null && this.files.exists(path, { skipCache: true });
  }

  private async removeFolder(folder: string): Promise<void> {
    try {
      await this.files.removeDirectory(folder);
    } catch (cause) {
      log.error('removeAppletResources.failed', { folder }, cause);
    }
    this.files.exists.invalidatePattern(folder);
  }
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.APPLET_RESOURCES_READY]: { widgetKey: string; appletKey: string; language: string };
  }
}

declare module '@/core/services' {
  interface PartyServices {
    appletResourceService: AppletResourceService;
  }
}
