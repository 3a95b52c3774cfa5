import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { files } from '@/platform/files';
import { standIns } from '@/platform/standIns';
import { startTestRemote } from '@/remote/testing/testRemote';
import type { BackendOptions } from '../../../tools/backend/server';
import { NetworkMonitor } from '../network/networkMonitor';
import { removeDirectory, writeFile } from './fileOperations';
import { getUploadQueue, UploadQueue, type UploadResult } from './uploads';

const folder = `${files.temporaryPath}/uploads`;
const PICTURE = btoa('picture');

const storePicture = async (name: string, contents = PICTURE): Promise<string> =>
  (await writeFile({ path: `${folder}/${name}`, contents, encoding: 'base64' })).path;

/** What the transfer events report, once one of the kind has come. */
const reported = <T>(event: string): Promise<T> =>
  new Promise((resolve) => {
    const stop = globalEventEmitter.on(event, (data: T) => {
      stop();
      resolve(data);
    });
  });

const handlers: BackendOptions['handlers'] = {
  'Images.customCardUpload': ({ fields, files: [file] }) => ({
    location: `${file?.name} ${file?.type} ${file?.content.toString()} ${fields.tag}`,
  }),
};

let queue: UploadQueue;
beforeEach(() => {
  queue = new UploadQueue({ retryDelayMs: 1 });
});
afterEach(async () => {
  jest.useRealTimers();
  queue.dispose();
  NetworkMonitor.cleanup();
  await removeDirectory(folder);
  standIns.reset();
});

it.each<[to: string, address: (url: string) => string, headers: Record<string, string>]>([
  ['a full address, as it is', (url) => `${url}/images/cards/c1`, { 'x-orvik-signature': 'given' }],
  ["a path of the product's own, with its sign-in", () => '/images/cards/c1', {}],
])('sends a file to %s', async (_to, address, headers) => {
  const { backend } = await startTestRemote({ handlers });
  const completed = reported<{ result: UploadResult }>(Events.TRANSFER_ITEM_COMPLETED);
  await queue.upload(await storePicture('a.png'), address(backend.url), { headers, formData: { tag: 7 } });
  const { result } = await completed;
  expect(result).toMatchObject({ success: true, uploadedUrl: 'a.png image/png picture 7' });
  expect(backend.received()[0]?.headers).toMatchObject({
    'x-orvik-signature': headers['x-orvik-signature'] ?? expect.stringMatching(/^Bearer/),
  });
});

it('tries a refused upload three times and reports its failure', async () => {
  const { backend } = await startTestRemote({ handlers });
  backend.faults.add({ fault: { kind: 'status', status: 500 } });
  const failed = reported<{ error: Error; retryCount: number }>(Events.TRANSFER_ITEM_FAILED);
  await queue.upload(await storePicture('a.png'), `${backend.url}/images/cards/c1`);
  expect(await failed).toMatchObject({ error: { message: 'HTTP 500: Internal Server Error' }, retryCount: 3 });
  expect(backend.received()).toHaveLength(3);
});

it('gives up a server that does not answer, so that others get their turn', async () => {
  const { backend } = await startTestRemote({ handlers });
  backend.faults.add({ times: 1, fault: { kind: 'silence' } });
  const completed = reported(Events.TRANSFER_ITEM_COMPLETED);
  const options = { timeout: 60_000, headers: { 'x-orvik-signature': 'given' } };
  const path = await storePicture('a.png');
  jest.useFakeTimers();
  await queue.upload(path, `${backend.url}/images/cards/c1`, options);
  await until(() => backend.received().length === 1);
  jest.advanceTimersByTime(options.timeout);
  await until(() => {
    jest.advanceTimersByTime(1);
    return backend.received().length === 2;
  });
  await completed;
  expect(backend.received()).toHaveLength(2);
});

it('waits for the network, unless it was told not to look after it', async () => {
  const { backend } = await startTestRemote({ handlers });
  const deaf = new UploadQueue({ enableNetworkRecovery: false });
  standIns.goOffline();
  await NetworkMonitor.initialize();
  const localPath = await storePicture('a.png');
  const destinationUrl = '/images/cards/c1';
  const id = await queue.upload(localPath, destinationUrl);
  const forgotten = await deaf.upload(await storePicture('b.png'), destinationUrl);
  expect(queue.getItem(id)).toMatchObject({ status: 'pending', metadata: { localPath, destinationUrl } });
  const completed = reported(Events.TRANSFER_ITEM_COMPLETED);
  standIns.goOnline();
  await completed;
  expect(backend.received()).toHaveLength(1);
  expect(deaf.getItem(forgotten)?.status).toBe('pending');
  deaf.dispose();
});

it('takes only pictures that exist and are small enough', async () => {
  const small = new UploadQueue({ maxFileSize: 7 });
  const path = await storePicture('a.png');
  const refusal = async (file: string): Promise<unknown> => {
    const queued = small.upload(file, 'https://a.example').catch(({ message }: Error) => message);
    const answer = await queued;
    small.cancel(answer);
    return answer;
  };
  standIns.goOffline();
  expect(await refusal('')).toBe('Invalid file path');
  expect(await refusal('file:///tmp/absent.png')).toBe('File does not exist: file:///tmp/absent.png');
  expect(await refusal(await storePicture('a.pdf'))).toBe('Unsupported file type: application/pdf');
  expect(await refusal(await storePicture('b.png', btoa('12345678')))).toBe('File too large: 0.00MB (max: 0.00MB)');
  expect(await refusal(`file://${path}`)).toMatch(/^[0-9a-f]{24}$/);
  small.dispose();
});

it('is a new queue after a sign-out', () => {
  const before = getUploadQueue();
  expect(getUploadQueue()).toBe(before);
  before.dispose();
  expect(getUploadQueue()).not.toBe(before);
  getUploadQueue().dispose();
});
