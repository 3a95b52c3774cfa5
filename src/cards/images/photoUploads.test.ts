import { files } from '@/platform/files';
import { type DeferredActionServices, initDeferredActions } from '@/remote/deferred/handlers';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { TestCards } from '../testing/cardServices';
import { startTestParty } from '../testing/party';
import { cancelPendingCustomImageUpload, queueCustomCardImageUpload, resumePhotoUploads } from './photoUploads';

const path = `${files.temporaryPath}/photo.jpg`;
const size = { width: 800, height: 500 };
const photo = {
  id: 'photo',
  uri: `file://${path}`,
  originalUri: `file://${path}`,
  cropData: { offset: { x: 0, y: 0 }, size, image: size, rotate: 0 },
};
const asStored = { id: photo.id, front: photo.uri, raw: photo.originalUri, transform: photo.cropData };

let app: TestCards;
beforeEach(async () => {
  app = await startTestParty();
  await files.write(path, 'picture', 'utf8');
  await app.cardRepository.update('sent', { useCustomImage: true, image: asStored });
});

const waiting = () => DeferredOperationsService.getPendingOperations();
const front = async () => (await app.cardRepository.findById('sent'))?.image?.front;

it('goes on until the server takes the photo, however often it fails', async () => {
  jest.useFakeTimers();
  await NetworkMonitor.initialize();
  await DeferredOperationsService.initialize();
  const upload = jest.fn().mockRejectedValue(new Error('busy'));
  const cardService: Pick<TestCards['cards'], 'uploadAndUpdateCardImage'> = { uploadAndUpdateCardImage: upload };
  initDeferredActions(() => ({ cardService }) as Partial<DeferredActionServices>);
  queueCustomCardImageUpload('sent', photo);
  await jest.advanceTimersByTimeAsync(3_600_000);
  expect(upload.mock.calls.length).toBeGreaterThan(20);
  upload.mockResolvedValue(undefined);
  await jest.advanceTimersByTimeAsync(100_000);
  expect(waiting()).toEqual([]);
  DeferredOperationsService.cleanup();
  NetworkMonitor.cleanup();
  initDeferredActions(null);
  jest.useRealTimers();
});

it('lets only the last photo wait, and none once it is removed', () => {
  queueCustomCardImageUpload('sent', photo);
  queueCustomCardImageUpload('sent', { ...photo, id: 'later' }, { existingImageId: 'known' });
  expect(waiting().map(({ data }) => data)).toEqual([
    { cardId: 'sent', image: expect.objectContaining({ id: 'known', originalUri: photo.originalUri }) },
  ]);
  expect(cancelPendingCustomImageUpload('sent')).toBe(1);
  expect(waiting()).toEqual([]);
});

it('takes up a photo that is only on this phone, once', async () => {
  await resumePhotoUploads();
  await resumePhotoUploads();
  expect(waiting()).toHaveLength(1);
  await app.cards.uploadAndUpdateCardImage('sent', { ...photo, irregularShape: false });
  expect(await front()).toMatch(/^http/);
  cancelPendingCustomImageUpload('sent');
  await resumePhotoUploads();
  expect(waiting()).toEqual([]);
});
