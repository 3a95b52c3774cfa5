/**
 * The one store of the person's pictures. What the editor makes is kept here until the server has it. Cards and the
 * person send theirs by calls of their own (`pictureUploads`); anything else that waits goes up from here.
 */
import { PerformanceType } from '@/core/device/performance';
import { messageOf } from '@/core/errors/caught';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { generateId } from '@/core/util/ids';
import { getField, getText, getValue } from '@/core/util/objects';
import { type RootState, store } from '@/data/store/store';
import { files } from '@/platform/files';
import { getUploadQueue } from '@/remote/transfer/uploads';
import { prepareImageDataForWrite } from './imageData';
import { BaseUserMediaStorage, type CleanUp, type MediaMetadata, pathOf, type UserMediaItem } from './userMediaStorage';
import { MediaStage, MediaType } from './vocabulary';

interface QualityConfig {
  /** Of the encoder, from 0 to 1. */
  readonly quality: number;
  /** Of the longer side, in pixels. */
  readonly maxDimension: number;
}

const QUALITY: Readonly<Record<PerformanceType, QualityConfig>> = {
  [PerformanceType.HIGH]: { quality: 0.75, maxDimension: 2500 },
  [PerformanceType.MID]: { quality: 0.7, maxDimension: 2000 },
  [PerformanceType.LOW]: { quality: 0.75, maxDimension: 1500 },
};

const DESTINATION = '/api/images/upload';

interface PreparedUpload {
  readonly localPath: string;
  readonly metadata: MediaMetadata;
  readonly item: UserMediaItem;
}

interface UploadStats {
  readonly pendingUploads: number;
  readonly failedUploads: number;
  readonly totalCacheItems: number;
}

export class UserImageManager extends BaseUserMediaStorage {
  private static instance: UserImageManager | null = null;
  private unfollow: readonly (() => void)[] = [];

  private constructor() {
    super(MediaType.IMAGES, ['webp', 'jpeg', 'jpg', 'png']);
  }

  static getInstance(): UserImageManager {
    if (UserImageManager.instance?.isInitialized) return UserImageManager.instance;
    throw new Error('The store of pictures is not open');
  }

  static async initialize(): Promise<UserImageManager> {
    UserImageManager.instance ??= new UserImageManager();
    const manager = UserImageManager.instance;
    await manager.initialize();
    return manager;
  }

  /** Whoever comes next gets a store of their own. */
  static leave(): void {
    UserImageManager.instance?.close();
    UserImageManager.instance = null;
  }

  override close(): void {
    super.close();
    for (const end of this.unfollow) end();
  }

  /** Earlier versions kept all in one folder. Records and waiting uploads name files there: they stay in place. */
  protected override async adoptFiles(): Promise<void> {
    await super.adoptFiles();
    const former = `${files.documentsPath}/pictures`;
    if (await files.exists(former)) await this.adopt(former, MediaStage.CACHED);
  }

  getQualityConfig(): QualityConfig {
    return QUALITY[(store.getState() as RootState).device.performanceLevel];
  }

  /** For a picture that is drawn into its file. `take` notes it then. */
  newFile(extension: string): { readonly id: string; readonly path: string } {
    const id = generateId();
    return { id, path: `${this.paths.temporary}/${id}.${extension}` };
  }

  take({ id, path }: ReturnType<UserImageManager['newFile']>, metadata?: MediaMetadata): Promise<UserMediaItem> {
    return this.add(id, path, MediaStage.TEMPORARY, metadata);
  }

  async save(data: unknown, extension: string, metadata?: MediaMetadata): Promise<UserMediaItem> {
    const content = prepareImageDataForWrite(data);
    if (!content) throw new Error('Failed to prepare image data for writing');
    const file = this.newFile(extension);
    await files.write(file.path, content, 'base64');
    return this.take(file, metadata);
  }

  /** A picture could be converted here. */
  async processForUpload(item: UserMediaItem): Promise<UserMediaItem> {
    return item;
  }

  async prepareForQueueUpload(id: string): Promise<PreparedUpload | null> {
    try {
      const found = await this.getItem(id);
      if (!found) throw new Error(`Item not found: ${id}`);
      const kept = found.stage === MediaStage.CACHED ? found : await this.moveToCache(id);
      const item = await this.processForUpload(kept);
      return { localPath: pathOf(item.uri), metadata: item.metadata ?? {}, item };
    } catch (cause) {
      this.log.error('Failed to prepare item for queue upload', cause);
      return null;
    }
  }

  async handleQueueUploadComplete(id: string, remoteUrl: string, _response?: unknown): Promise<UserMediaItem | null> {
    try {
      return await this.markAsUploaded(id, remoteUrl);
    } catch (cause) {
      this.log.error('An uploaded picture is not marked', cause, { id });
      return null;
    }
  }

  async handleQueueUploadFailure(id: string, error: unknown, retryCount: number): Promise<void> {
    if (!(await this.getItem(id))) return;
    this.log.warn('Upload failure recorded', { id, error: messageOf(error), retryCount, at: new Date().toISOString() });
  }

  async getUploadQueueStats(): Promise<UploadStats> {
    const { cached } = (await this.getStorageStats()).byStage;
    const failed = [...this.index.values()].filter(({ metadata }) => metadata?.uploadError && !metadata.remoteUrl);
    return { pendingUploads: cached.count, failedUploads: failed.length, totalCacheItems: cached.count };
  }

  /** Answers how many the queue has taken. It sends nothing twice at once, so this may be called at any time. */
  async uploadPendingImages(isWanted: (item: UserMediaItem) => boolean = () => true): Promise<number> {
    const waiting = (await this.getAllItems()).filter(
      (item) => item.stage === MediaStage.CACHED && !item.metadata?.isOfRecord && isWanted(item),
    );
    if (waiting.length === 0) return 0;
    this.followUploads();
    const sent = await Promise.allSettled(
      waiting.map(async ({ id }) => {
        const prepared = await this.prepareForQueueUpload(id);
        if (!prepared) throw new Error(`Failed to prepare ${id}`);
        return getUploadQueue().upload(prepared.localPath, prepared.metadata.remoteUrl ?? DESTINATION);
      }),
    );
    return sent.filter(({ status }) => status === 'fulfilled').length;
  }

  /** Otherwise each start would send them again. */
  private followUploads(): void {
    if (this.unfollow.length > 0) return;
    const follow = (event: string, tell: (item: UserMediaItem, transfer: unknown) => unknown) =>
      globalEventEmitter.on(event as typeof Events.TRANSFER_ITEM_COMPLETED, (transfer) => {
        const item = [...this.index.values()].find(({ uri }) => pathOf(uri) === getText(transfer, 'url'));
        return item && tell(item, transfer);
      });
    this.unfollow = [
      follow(Events.TRANSFER_ITEM_COMPLETED, ({ id, metadata }, transfer) =>
        this.handleQueueUploadComplete(id, getText(transfer, 'result.uploadedUrl') ?? metadata?.remoteUrl ?? ''),
      ),
      follow(Events.TRANSFER_ITEM_FAILED, ({ id }, transfer) =>
        this.handleQueueUploadFailure(id, getValue(transfer, 'error'), getField(transfer, 'retryCount', 'number') ?? 0),
      ),
    ];
  }

  async getItemByHashAsync(hash: string): Promise<UserMediaItem | null> {
    for (const item of this.index.values()) {
      if (item.metadata?.remoteUrlHash === hash && (await files.exists(item.uri))) return item;
    }
    return null;
  }

  async getItemByUrl(url: string): Promise<UserMediaItem | null> {
    return (await this.getAllItems()).find(({ uri, metadata }) => metadata?.remoteUrl === url || uri === url) ?? null;
  }

  clearCache(): Promise<CleanUp> {
    return this.clear(() => true);
  }
}

export async function getUserImageManager(): Promise<UserImageManager> {
  try {
    return UserImageManager.getInstance();
  } catch {
    return UserImageManager.initialize();
  }
}
