/**
 * No screen uses this yet: the app keeps pictures by `storage/userImages.ts`.
 * The store of the person's pictures for a screen. Nothing here fails: `onError` hears of it, and nothing comes back.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { logger } from '@/core/log/logger';
import { isError } from '@/core/util/objects';
import { useIsGone } from '@/core/util/useIsGone';
import { getUserImageManager, type UserImageManager } from './storage/userImages';
import type { CleanUp, MediaMetadata } from './storage/userMediaStorage';
import type { MediaSource, MediaStage } from './storage/vocabulary';

const log = logger('useUserImageStorage');
const NOTHING: CleanUp = { deletedCount: 0, freedSpace: 0 };

interface StorageOptions {
  /** Clears away what has expired when the screen closes. */
  readonly autoCleanup?: boolean;
  readonly onError?: (error: Error) => void;
}

interface ItemFilter {
  readonly stage?: MediaStage;
  readonly source?: MediaSource;
}

const toError = (cause: unknown, message: string): Error => (isError(cause) ? cause : new Error(message));

export function useUserImageStorage({ autoCleanup = false, onError }: StorageOptions = {}) {
  const [manager, setManager] = useState<UserImageManager>();
  const [isInitializing, setInitializing] = useState(true);
  const isGone = useIsGone();
  const report = useRef(onError);
  report.current = onError;

  useEffect(() => {
    const open = async () => {
      try {
        const opened = await getUserImageManager();
        if (!isGone()) setManager(opened);
      } catch (cause) {
        log.error('Failed to initialize UserImageManager', cause);
        report.current?.(toError(cause, 'Failed to initialize UserImageManager'));
      }
      if (!isGone()) setInitializing(false);
    };
    void open();
  }, [isGone]);

  useEffect(() => {
    if (!autoCleanup || !manager) return;
    return () => {
      manager.performMaintenance().catch((cause) => log.error('Auto-cleanup maintenance failed', cause));
    };
  }, [autoCleanup, manager]);

  const operations = useMemo(() => {
    const attempt = async <Answer, Otherwise>(
      run: (images: UserImageManager) => Promise<Answer>,
      otherwise: Otherwise,
      message: string,
    ): Promise<Answer | Otherwise> => {
      if (!manager) {
        log.warn(`${message}: the store is not open yet`);
        return otherwise;
      }
      try {
        return await run(manager);
      } catch (cause) {
        report.current?.(toError(cause, message));
        return otherwise;
      }
    };
    const named = (id: string | undefined): string => {
      if (!id) throw new Error('No image item ID provided');
      return id;
    };
    return {
      save: (data: unknown, extension: string, metadata?: MediaMetadata) =>
        attempt((images) => images.save(data, extension, metadata), null, 'Failed to save image'),
      prepareForUpload: (id?: string) =>
        attempt(async (images) => images.moveToCache(named(id)), null, 'Failed to prepare image'),
      markAsUploaded: (id: string | undefined, remoteUrl: string, keepLocalFile = false) =>
        attempt(
          async (images) => images.markAsUploaded(named(id), remoteUrl, keepLocalFile),
          null,
          'Failed to mark as uploaded',
        ),
      getItem: (id: string) => attempt((images) => images.getItem(id), null, 'Failed to get item'),
      getItems: ({ stage, source }: ItemFilter = {}) =>
        attempt(
          async (images) =>
            (await images.getAllItems()).filter(
              (item) => (!stage || item.stage === stage) && (!source || item.metadata?.source === source),
            ),
          [],
          'Failed to get items',
        ),
      deleteItem: (id: string) =>
        attempt((images) => images.deleteItem(id).then(() => true), false, 'Failed to delete item'),
      getQualityConfig: () => manager?.getQualityConfig() ?? null,
      getStorageStats: () => attempt((images) => images.getStorageStats(), null, 'Failed to get storage stats'),
      performMaintenance: () =>
        attempt((images) => images.performMaintenance(), NOTHING, 'Failed to perform maintenance'),
    };
  }, [manager]);

  return { isInitializing, isReady: manager !== undefined, ...operations };
}
