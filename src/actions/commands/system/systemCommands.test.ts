import { Events } from '@/core/events/catalogue';
import { clipboard } from '@/platform/clipboard';
import { standIns } from '@/platform/standIns';
import { startTestRemote } from '@/remote/testing/testRemote';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { personId } from '../../../../tools/backend/world/people';
import type { Asker } from '../../asker';
import { runCommand } from '../../testing/runCommand';
import { openWallet, type TestWallet } from '../../testing/wallet';
import { NetworkActionCommand } from './networkCommand';
import { SyncActionCommand } from './syncCommand';
import { SystemActionCommand } from './systemCommand';
import { TrackActionCommand } from './trackCommand';
import { WebActionCommand } from './webCommand';

jest.mock('@/shared/ui/browser/showBrowser', () => ({ showBrowser: jest.fn(async () => undefined) }));
const shown = jest.mocked(showBrowser);

let wallet: TestWallet;
beforeEach(async () => {
  wallet = await openWallet();
  shown.mockClear();
});
afterEach(() => standIns.reset());

const services = () => wallet.services;
const system = (action: string, data = {}) => runCommand(new SystemActionCommand(services), action, data);

it('copies what is no text as people read it, and reads it back', async () => {
  expect(await system('toclipboard', { text: 12 })).toMatchObject({ success: true, data: { text: '12' } });
  expect(await clipboard.read()).toBe('12');
  expect(await system('fromclipboard')).toMatchObject({ value: '12', data: { text: '12' } });
  expect(await system('toclipboard')).toMatchObject({ success: false, error: { code: 'CLIPBOARD_ERROR' } });
});

const page = 'https://shop.test/';

it.each([
  ['a link before all ways', { uri: page, mode: ['web'], web: 'https://other.test' }, ['direct', page]],
  ['the app’s own browser', { mode: ['app', 'web'], web: { uri: page } }, ['web', page]],
  [
    'the next way when no app takes a link',
    { mode: ['app', 'browser'], app: 'nobody://x', browser: page },
    ['browser', page],
  ],
])('opens %s', async (_case, param, [mode, uri]) => {
  expect(await system('openapp', { param })).toMatchObject({ success: true, data: { mode, uri } });
});

it('prefers what is said for the phone’s own system, and says when nothing opens', async () => {
  const platform = { android: { param: { uri: page } }, ios: { param: { uri: 'ios://x' } } };
  expect(await system('openapp', { param: { uri: 'other://x' }, platform })).toMatchObject({ data: { uri: page } });
  expect(await system('openapp', { param: { mode: ['app'] } })).toMatchObject({
    error: { code: 'OPENAPP_NO_HANDLER', message: 'No openable URI found for modes: app' },
  });
});

it('opens a page in the app unless told otherwise', async () => {
  const open = (param: object, asker?: Asker) =>
    runCommand(new WebActionCommand(services), 'open', { param }, asker && { asker });
  expect(await open({ url: ` ${page} ` })).toMatchObject({ data: { url: page, mode: 'web', opened: true } });
  await open({ uri: page, uriMode: 'browser' });
  await open({ uri: page }, { page: 'cafe' });
  await open({ uri: page }, { open: 'code' });
  const shownAs = (namedBy?: string) => [{ url: page, title: page, namedBy }];
  expect(shown.mock.calls).toEqual([shownAs(), shownAs('brand'), shownAs('anybody')]);
  expect(await open({ uri: '  ' })).toMatchObject({ success: false, error: { code: 'INVALID_URL' } });
});

it('tells what the phone knows of its connection, and that it is offline', async () => {
  const tell = () => runCommand(new NetworkActionCommand(services), 'info');
  expect(await tell()).toMatchObject({ data: { isConnected: true, serverConnected: true, ssid: '' } });
  standIns.goOffline();
  expect(await tell()).toMatchObject({ success: true, data: { isConnected: false, serverConnected: false } });
});

it('notes what pages report in any form', async () => {
  const track = (action: string, data: object) => runCommand(new TrackActionCommand(services), action, { ...data });
  for (const error of ['text', 7, null, { message: 'm', stack: 's' }, ['list'], { code: 1 }]) {
    expect(await track('watch', { message: 'Broken', error })).toMatchObject({
      success: true,
      data: { watched: true },
    });
  }
  await track('event', { name: 'opened', data: { page: 1 } });
  expect(wallet.heard(Events.ACTION_EXECUTED)).toMatchObject([{ eventName: 'opened', eventData: { page: 1 } }]);
});

it('synchronises one kind of record by its name', async () => {
  const remote = await startTestRemote();
  await remote.signIn(personId('noor'));
  const sync = (action: string, data = {}) => runCommand(new SyncActionCommand(services), action, data);
  expect(await sync('model', { name: 'Places' })).toMatchObject({ error: { code: 'UNKNOWN_MODEL' } });
  expect(await sync('cache')).toMatchObject({ success: true, data: { name: 'WidgetData', synced: true } });
});
