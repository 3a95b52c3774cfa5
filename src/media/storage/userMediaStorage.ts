/**
 * The files of one kind that a person makes, or that the app fetches for them, with a note of each. A note outlives
 * its file's first place: an iPhone moves the app's folders when the app is updated, and `files` finds them again.
 */

import { getMimeTypeFromExtension } from '@/core/files/fileTypes';
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { generateId } from '@/core/util/ids';
import { isObject, type PlainObject } from '@/core/util/objects';
import { addressOf } from '@/platform/address';
import { files } from '@/platform/files';
import { newMediaFolder } from '@/platform/pictureChooser/pictureFile';
import { getAllowedFormats, MediaSource, MediaStage, MediaType } from './vocabulary';

export interface UserMediaItem {
  readonly id: string;
  readonly uri: string;
  readonly filename: string;
  /** In bytes, when it was written. */
  readonly size: number;
  readonly stage: MediaStage;
  readonly mimeType: string;
  readonly createdAt: Date;
  readonly lastAccessed: Date;
  readonly metadata?: MediaMetadata;
}

export interface MediaMetadata extends PlainObject {
  readonly source?: MediaSource;
  /** Where the server has it, or will have it. */
  readonly remoteUrl?: string;
  /** A card or the person shows it, and sends it by a call of their own. */
  readonly isOfRecord?: boolean;
}

export interface CleanUp {
  readonly deletedCount: number;
  /** In bytes. */
  readonly freedSpace: number;
}

interface Room {
  readonly count: number;
  readonly size: number;
}

export interface StorageStats {
  readonly totalItems: number;
  readonly totalSize: number;
  readonly byStage: Readonly<Record<MediaStage, Room>>;
}

interface MediaPaths {
  readonly cache: string;
  readonly remote: string;
  /** Only what is edited or chosen has drafts. */
  readonly temporary?: string;
}

const INDEX = 'index';
const DAY_MS = 86_400_000;
const UNREAD_FOR_MS: Readonly<Record<MediaStage, number>> = {
  temporary: DAY_MS,
  cached: Number.POSITIVE_INFINITY,
  remote: 30 * DAY_MS,
};

export const pathOf = (uri: string): string => uri.replace(/^file:\/\//, '');
const nameOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1);

export class BaseUserMediaStorage {
  readonly paths: MediaPaths;
  protected readonly index = new Map<string, UserMediaItem>();
  protected readonly log = logger('UserMediaStorage');
  private readonly storage;
  private beginning: Promise<void> | undefined;
  private isReady = false;
  private isClosed = false;

  constructor(
    readonly mediaType: MediaType,
    /** The first is that of a file whose name says nothing. */
    readonly allowedFormats = getAllowedFormats(mediaType),
  ) {
    if (!files.documentsPath) throw new Error('The documents folder is not available');
    this.paths = this.initializePaths(mediaType);
    this.storage = openStore(MMKV_INSTANCE_IDS.USER_MEDIA_PREFIX + mediaType);
  }

  get isInitialized(): boolean {
    return this.isReady;
  }

  initializePaths(type: MediaType): MediaPaths {
    const hasDrafts = type === MediaType.IMAGES || type === MediaType.VIDEOS;
    return {
      cache: `${files.documentsPath}/media/${type}/cache`,
      remote: `${files.cachesPath}/media/${type}/remote`,
      ...(hasDrafts && { temporary: newMediaFolder(files, type) }),
    };
  }

  /** Whoever calls meanwhile waits for the same beginning; after a failure the next call begins anew. */
  initialize(): Promise<void> {
    this.beginning ??= this.begin().catch((cause: unknown) => {
      this.beginning = undefined;
      throw cause;
    });
    return this.beginning;
  }

  private async begin(): Promise<void> {
    await this.initializeDirectories();
    this.loadIndex();
    await this.adoptFiles();
    this.isReady = true;
  }

  async initializeDirectories(): Promise<void> {
    for (const folder of Object.values(this.paths)) if (!(await files.exists(folder))) await files.makeFolder(folder);
  }

  /** Choosers write here without a note, and a process can end before it has made one. */
  protected async adoptFiles(): Promise<void> {
    const { temporary, cache } = this.paths;
    if (temporary) await this.adopt(temporary, MediaStage.TEMPORARY);
    await this.adopt(cache, MediaStage.CACHED);
  }

  protected async adopt(folder: string, stage: MediaStage): Promise<void> {
    const known = new Set([...this.index.values()].map(({ filename }) => filename));
    // Nobody could say any more where else it should go.
    const metadata = { source: MediaSource.MIGRATION, isOfRecord: stage === MediaStage.CACHED };
    for (const name of await files.list(folder)) {
      if (!known.has(name)) await this.add(generateId(), `${folder}/${name}`, stage, metadata);
    }
  }

  loadIndex(): void {
    const text = this.storage.getString(INDEX);
    if (text === undefined) return;
    try {
      const items: unknown = JSON.parse(text);
      if (!Array.isArray(items)) throw new Error('Not a list');
      for (const item of items) {
        if (!isObject(item) || typeof item.id !== 'string') throw new Error('Not a note of a file');
        const { createdAt, lastAccessed } = item as unknown as UserMediaItem;
        const dates = { createdAt: new Date(createdAt), lastAccessed: new Date(lastAccessed) };
        this.index.set(item.id, { ...(item as unknown as UserMediaItem), ...dates });
      }
    } catch (cause) {
      this.log.warn('The index cannot be read', { mediaType: this.mediaType }, cause);
      this.storage.delete(INDEX);
    }
  }

  saveIndex(): void {
    if (this.isClosed) return;
    try {
      this.storage.set(INDEX, JSON.stringify([...this.index.values()]));
    } catch (cause) {
      this.log.error('The index is not written', cause, { mediaType: this.mediaType });
    }
  }

  /** The person leaves the phone: what still runs notes nothing more, for whoever comes next would find it. */
  close(): void {
    this.isClosed = true;
    this.index.clear();
    this.storage.clearAll();
  }

  /** A file that is written already. */
  protected async add(id: string, path: string, stage: MediaStage, metadata?: MediaMetadata): Promise<UserMediaItem> {
    const size = await files.size(path);
    const now = new Date();
    return this.keep({
      id,
      uri: `file://${path}`,
      filename: nameOf(path),
      size,
      stage,
      metadata,
      mimeType: getMimeTypeFromExtension(this.getExtensionFromPath(path)),
      createdAt: now,
      lastAccessed: now,
    });
  }

  private async keep(item: UserMediaItem): Promise<UserMediaItem> {
    if (this.isClosed) {
      await files.delete(item.uri);
      throw new Error('The person has left');
    }
    this.index.set(item.id, item);
    this.saveIndex();
    return item;
  }

  async moveToCache(id: string): Promise<UserMediaItem> {
    const item = this.index.get(id);
    if (item?.stage !== MediaStage.TEMPORARY) throw new Error('Item not found or not in temporary stage');
    const filename = `cached_${item.filename}`;
    const path = `${this.paths.cache}/${filename}`;
    await files.move(item.uri, path);
    return this.keep({ ...item, uri: `file://${path}`, filename, stage: MediaStage.CACHED, lastAccessed: new Date() });
  }

  async markAsUploaded(id: string, remoteUrl: string, keepLocalFile = false): Promise<UserMediaItem> {
    const item = this.index.get(id);
    if (!item) throw new Error('Item not found');
    if (!keepLocalFile) await files.delete(item.uri).catch(() => undefined);
    const now = new Date();
    const metadata = { ...item.metadata, remoteUrl, uploadedAt: now };
    return this.keep({ ...item, stage: MediaStage.REMOTE, lastAccessed: now, metadata });
  }

  async cacheRemoteMedia(url: string): Promise<UserMediaItem> {
    const id = generateId();
    const path = `${this.paths.remote}/remote_${id}.${this.getExtensionFromPath(url)}`;
    const { statusCode } = await files.download({ url: addressOf(url), path });
    if (statusCode === 200) return this.add(id, path, MediaStage.REMOTE, { remoteUrl: url });
    await files.delete(path);
    throw new Error(`Failed to download media: ${statusCode}`);
  }

  /** Counts as reading it. */
  async getItem(id: string): Promise<UserMediaItem | null> {
    const item = this.index.get(id);
    if (!item) return null;
    const read = { ...item, lastAccessed: new Date() };
    this.index.set(id, read);
    this.saveIndex();
    return read;
  }

  async deleteItem(id: string): Promise<void> {
    const item = this.index.get(id);
    if (!item) return;
    await files.delete(item.uri).catch((cause) => this.log.warn('A file stays behind', { id }, cause));
    this.index.delete(id);
    this.saveIndex();
  }

  /** What was read last comes first. */
  async getAllItems(): Promise<UserMediaItem[]> {
    return [...this.index.values()].sort((one, other) => other.lastAccessed.getTime() - one.lastAccessed.getTime());
  }

  async getStorageStats(): Promise<StorageStats> {
    const items = [...this.index.values()];
    const roomOf = (held: readonly UserMediaItem[]): Room => ({
      count: held.length,
      size: held.reduce((sum, { size }) => sum + size, 0),
    });
    const { count: totalItems, size: totalSize } = roomOf(items);
    const stage = (wanted: MediaStage) => roomOf(items.filter((item) => item.stage === wanted));
    const byStage = { temporary: stage('temporary'), cached: stage('cached'), remote: stage('remote') };
    return { totalItems, totalSize, byStage };
  }

  performMaintenance(): Promise<CleanUp> {
    const now = Date.now();
    return this.clear(({ stage, lastAccessed }) => now - lastAccessed.getTime() > UNREAD_FOR_MS[stage]);
  }

  /** A file that can't be deleted keeps its note, and is tried again. */
  protected async clear(isUnwanted: (item: UserMediaItem) => boolean): Promise<CleanUp> {
    let deletedCount = 0;
    let freedSpace = 0;
    for (const { id, uri, size } of [...this.index.values()].filter(isUnwanted)) {
      try {
        await files.delete(uri);
        this.index.delete(id);
        deletedCount += 1;
        freedSpace += size;
      } catch (cause) {
        this.log.warn('A file cannot be deleted', { mediaType: this.mediaType, id }, cause);
      }
    }
    this.saveIndex();
    return { deletedCount, freedSpace };
  }

  getExtensionFromPath(path: string): string {
    const [, extension = ''] = /[^/]\.([^./]*)$/.exec(path.replace(/[?#].*$/s, '').replaceAll('\\', '/')) ?? [];
    const [standard = ''] = this.allowedFormats;
    return this.allowedFormats.includes(extension.toLowerCase()) ? extension.toLowerCase() : standard;
  }
}
