import { openStore } from '@/core/storage/stores';
import { until } from '@/core/testing/until';
import { files } from '@/platform/files';
import { startTestRemote } from '@/remote/testing/testRemote';
import { getUploadQueue } from '@/remote/transfer/uploads';
import { forgetPictures } from '../pictureFiles';
import { getUserImageManager, type UserImageManager } from './userImages';
import { BaseUserMediaStorage } from './userMediaStorage';
import { getAllowedFormats, getMediaTypeFromExtension, isMediaStage, MediaType } from './vocabulary';

const PICTURE = btoa('picture');
const DAY_MS = 86_400_000;
const INDEX = 'user-media-storage-images';

let images: UserImageManager;
beforeEach(async () => {
  images = await getUserImageManager();
});
afterEach(forgetPictures);

/** As the next process finds it. */
async function reopened(): Promise<BaseUserMediaStorage> {
  const store = new BaseUserMediaStorage(MediaType.IMAGES);
  await store.initialize();
  return store;
}

it('knows kinds of files by their endings, and a name that says nothing as the first of its formats', () => {
  expect(['JPG', 'mov', 'wav', 'xyz'].map(getMediaTypeFromExtension)).toEqual(['images', 'videos', 'audio', 'files']);
  expect([isMediaStage('cached'), isMediaStage('toString'), getAllowedFormats('toString')]).toEqual([true, false, []]);
  const names = ['https://a.example/b.c/photo.PNG?x=1.gif#y', 'https://a.example/b.c/photo', 'a/.png', 'clip.gif', ''];
  expect(names.map((name) => images.getExtensionFromPath(name))).toEqual(['png', 'webp', 'webp', 'webp', 'webp']);
});

it('leads a picture from its draft to the server, over a restart', async () => {
  const { id, uri } = await images.save(new TextEncoder().encode('picture'), 'png', { source: 'editor' });
  const cached = await images.moveToCache(id);
  expect([await files.exists(uri), await files.read(cached.uri, 'utf8')]).toEqual([false, 'picture']);
  await expect(images.moveToCache(id)).rejects.toThrow('not in temporary stage');
  const [found] = await (await reopened()).getAllItems();
  expect(found).toEqual({ ...cached, metadata: { source: 'editor' } });

  await images.markAsUploaded(id, 'https://a.example/1.png');
  expect(await files.exists(cached.uri)).toBe(false);
  expect(await images.getItemByUrl('https://a.example/1.png')).toMatchObject({ id, stage: 'remote' });
  expect(await images.prepareForQueueUpload(id)).toBeNull();
});

it('gives up what nobody has read for long, and never what waits for its upload', async () => {
  const { id: draft } = await images.save(PICTURE, 'jpg');
  const { id: waiting } = await images.save(PICTURE, 'jpg');
  const { id: sent } = await images.save(PICTURE, 'jpg');
  await images.moveToCache(waiting);
  await images.markAsUploaded(sent, 'https://a.example/2.jpg', true);
  const began = Date.now();
  const leftAfter = async (ms: number) => {
    jest.spyOn(Date, 'now').mockReturnValue(began + ms);
    await images.performMaintenance();
    jest.restoreAllMocks();
    return (await images.getAllItems()).map(({ id }) => id).sort();
  };
  expect(await leftAfter(DAY_MS - 60_000)).toEqual([draft, waiting, sent].sort());
  expect(await leftAfter(DAY_MS + 60_000)).toEqual([waiting, sent].sort());
  expect(await leftAfter(31 * DAY_MS)).toEqual([waiting]);
  expect(await images.clearCache()).toEqual({ deletedCount: 1, freedSpace: 7 });
});

it('begins anew when its notes are torn, and finds the files again', async () => {
  const { id } = await images.save(PICTURE, 'jpg');
  const { filename } = await images.moveToCache(id);
  openStore(INDEX).set('index', '[{"id":');
  expect(await (await reopened()).getAllItems()).toMatchObject([{ filename, stage: 'cached' }]);
});

it('sends what waits once, and keeps it when that fails', async () => {
  const { backend } = await startTestRemote({
    handlers: { 'Images.customCardUpload': ({ files: [file] }) => ({ url: `https://a.example/${file?.name}` }) },
  });
  const ids: string[] = [];
  for (const remoteUrl of ['/images/cards/c1', undefined, '/images/cards/c2']) {
    ids.push((await images.save(PICTURE, 'jpg', { remoteUrl, isOfRecord: remoteUrl?.endsWith('c2') })).id);
  }
  expect(await images.uploadPendingImages()).toBe(0);
  for (const id of ids) await images.moveToCache(id);
  expect(await images.uploadPendingImages()).toBe(2);
  await until(async () => (await images.getItem(ids[0] ?? ''))?.stage === 'remote');
  expect(backend.received('Images.customCardUpload')).toHaveLength(1);
  expect((await images.getItem(ids[0] ?? ''))?.metadata?.remoteUrl).toMatch(/^https:/);
  expect(await images.getUploadQueueStats()).toEqual({ pendingUploads: 2, failedUploads: 0, totalCacheItems: 2 });
  getUploadQueue().dispose();
});

it('takes no page of an error for a picture', async () => {
  const { backend } = await startTestRemote();
  await expect(images.cacheRemoteMedia(`${backend.url}/nothing.png`)).rejects.toThrow('Failed to download media: 404');
  expect([await images.getAllItems(), await files.list(images.paths.remote)]).toEqual([[], []]);
});
