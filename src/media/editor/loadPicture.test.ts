import { globalI18nManager } from '@/core/i18n/manager';
import { getText } from '@/core/util/objects';
import { pictures } from '@/platform/pictures';
import type { PictureSize } from '@/platform/pictures/types';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { getErrorMessage } from './editorError';
import { loadPicture } from './loadPicture';

/** Any file that there is. */
const PATH = '/images/aerolune-card.webp';
let remote: TestRemote;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  remote = await startTestRemote({
    handlers: { 'Images.customCardDownload': () => ({ url: `${remote.backend.url}${PATH}` }) },
  });
});

it.each([
  ['one that nobody can renew', undefined, 'Network error: 403'],
  ['one that was renewed in vain', 'i1', 'Network error after retry: 403'],
])('says what became of a link that has run out: %s', async (_case, id, message) => {
  remote.backend.faults.add({ call: `File${PATH}`, times: 2, fault: { kind: 'status', status: 403 } });
  const failure = await loadPicture({ uri: `${remote.backend.url}${PATH}`, id }).catch((cause: unknown) => cause);
  expect([getText(failure, 'message'), getText(failure, 'editorCode')]).toEqual([
    message,
    'IMAGE_EDITOR_INVALID_IMAGE_FILE',
  ]);
});

it('asks for the network, and for no other picture, when there is none', async () => {
  await NetworkMonitor.initialize();
  standIns.goOffline();
  const failure = await loadPicture({ uri: `${remote.backend.url}${PATH}` }).catch((cause: unknown) => cause);
  expect(failure).toMatchObject({ editorCode: 'IMAGE_EDITOR_NETWORK_REQUIRED', code: 'network_offline' });
  expect(getErrorMessage(failure)).toContain('offline');
  NetworkMonitor.cleanup();
});

it('makes a photo smaller that a phone can take but not edit', async () => {
  const sizes = new Map<string, PictureSize>([['file:///photo.jpg', { width: 9248, height: 6936 }]]);
  jest.spyOn(pictures, 'readSize').mockImplementation(async (uri) => sizes.get(uri) ?? { width: 0, height: 0 });
  jest.spyOn(pictures, 'draw').mockImplementation(async ({ path, size }) => void sizes.set(`file://${path}`, size));
  const { uri, width, height } = await loadPicture({ uri: 'file:///photo.jpg' });
  expect([sizes.get(uri), width, height]).toEqual([{ width: 4096, height: 3072 }, 4096, 3072]);
});
