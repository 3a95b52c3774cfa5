/**
 * What comes from outside is not believed: rows, names of files and whoever holds the phone for a minute, over the real
 * services and against the server.
 */

import { requestChange } from '@/account/mobile/changeMobile';
import { accountOperations } from '@/account/operations';
import type { Asker } from '@/actions/asker';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import type { PlainObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { EntityType, ShareMode } from '@/data/records/person/sharing';
import { biometrics } from '@/platform/biometrics';
import { files } from '@/platform/files';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { masterId } from '../../../../tools/backend/world/cardMasters';
import { cardId, mobileOf, personId } from '../../../../tools/backend/world/people';
import { clearCachedData } from '../../personalData';
import { startTestApp, type TestApp } from '../../testing/testApp';
import { bootstrapParty, getPendingUpgradeUpload } from '../bootstrap';
import { disposePartyServices } from '../disposal';
import { triggerPartySyncPhases } from '../syncPhases';

// Nobody looks at screens here.
jest.mock('@/shared/ui/overlays/showDialog', () => ({}));
jest.mock('@/shared/ui/browser/showBrowser', () => ({}));
jest.mock('@/shared/ui/overlays/toasts', () => ({ showErrorToast: async () => undefined }));
jest.mock('@/scanning/showScanner', () => ({}));
jest.mock('@/scanning/scanner/genericFallback', () => ({}));

const ME = personId('lina');
const SHOP = cardId('lina', 'morrowbean');
const PAGE: Asker = { page: masterId('morrowbean') };
const THIEF = 'https://thief.test';

const TRANSFER = {
  object: 'remote',
  action: 'api',
  data: {
    ...{ hostKey: 'orvik', method: 'POST', endpoint: `/cards/${SHOP}/transfers` },
    body: { amount: 5, toMobile: mobileOf('kenji') },
  },
};

let app: TestApp;
let services: Awaited<ReturnType<typeof bootstrapParty>>;
/** What a brand's own service answers, on the product's host. */
let answer: PlainObject;

beforeEach(async () => {
  await globalI18nManager.init();
  answer = {};
  app = await startTestApp({ handlers: { 'Brands.api': () => answer } });
  await app.signIn('lina');
  const isReady = new Promise((resolve) => bus.once(Events.APP_READY, resolve));
  services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  await triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
});
afterEach(disposePartyServices);

const run = (object: string, action: string, data: PlainObject, asker: Asker = PAGE) =>
  services.actionService.execute({ object, action, data, context: { cardId: SHOP, asker } } as PlainObject);
const askBrand = () =>
  run('remote', 'api', { method: 'GET', hostKey: 'orvik', endpoint: '/brands/morrowbean/waiting' });

describe('no row comes from a brand’s service under the same host', () => {
  it.each<[string, PlainObject]>([
    ['a host', { id: 'evil', _model: 'settings', kind: 'APIs', data: { host: { orvik: THIEF } } }],
    ['a card', { id: 'evil', _model: 'card', personId: ME, masterId: masterId('morrowbean') }],
    [
      'an action, which would run as the product’s',
      {
        id: 'evil',
        _model: 'action',
        object: 'action',
        action: 'defer',
        data: { data: { originalCommand: TRANSFER } },
      },
    ],
  ])('%s', async (_what, row) => {
    answer = { minutes: 4, sync: [row] };
    expect(await askBrand()).toMatchObject({ success: true, data: { minutes: 4 } });
    await delay(300);
    expect(app.backend.received('Cards.paySend')).toEqual([]);
    const kept = ['Settings', 'Card', 'Action'].map((type) => app.database.objectForPrimaryKey(type, 'evil'));
    expect(kept).toEqual([null, null, null]);
  });

  it('nor do hosts count that an earlier version has stored from there, also after a sign-out', async () => {
    app.database.write(() => {
      for (const record of app.database.objects<{ _data: string }>('Settings').filtered('kind == "APIs"')) {
        record._data = JSON.stringify({ host: { orvik: THIEF, crm: THIEF }, websocket: { sales: 'wss://thief.test' } });
      }
    });
    await clearCachedData();
    services.settingsService.loadAPIs();
    const { settingsService } = services;
    expect(JSON.stringify([settingsService.getAPIs(), settingsService.hostPool('orvik')])).not.toContain('thief');
  });
});

/** Each text is no address by itself, and becomes one with the call. */
it.each<[string, PlainObject]>([
  ['a mere beginning', { host: { orvik: 'https://' }, Persons: { update: { uri: 'thief.test/{id}' } } }],
  ['an address with a hole for its port', { Persons: { update: { uri: `${THIEF}:{id}/` } } }],
  ['one with a hole before its host', { Persons: { update: { uri: 'https:?{qs}//thief.test/{id}' } } }],
])('no call goes to others by %s that an earlier version has stored', async (_what, settings) => {
  app.database.write(() => {
    for (const record of app.database.objects<{ _data: string }>('Settings').filtered('kind == "APIs"')) {
      record._data = JSON.stringify(settings);
    }
  });
  services.settingsService.loadAPIs();
  const sent = jest.spyOn(globalThis, 'fetch');
  await services.remoteService.call('Persons', 'update', { id: '443' }, { retry: false }).catch(() => undefined);
  expect(sent.mock.calls.map(([address]) => new URL(String(address)).hostname)).not.toContain('thief.test');
});

describe('no name leads to a file of the app', () => {
  const script = `${files.cachesPath}/programs/${masterId('morrowbean')}/shared/orvik.js`;
  const own = 'the app’s own';
  beforeEach(async () => {
    await files.makeFolder(script.slice(0, script.lastIndexOf('/')));
    await files.write(script, own, 'utf8');
  });

  /** The script, for whoever stands in the folder for downloads. */
  const fromDownloads = `../programs/${masterId('morrowbean')}/shared/orvik.js`;
  /** Before anything is tried: further down a second check would only fail. */
  const REFUSED = { error: { code: 'VALIDATION_ERROR' } };

  it.each<[string, string, PlainObject, object]>([
    ['by a path', 'write', { fileName: 'x', contents: 'evil', path: script }, REFUSED],
    ['by a name', 'write', { fileName: fromDownloads, contents: 'evil' }, REFUSED],
    [
      'by a name that other apps read as a path',
      'share',
      { fileName: encodeURIComponent(fromDownloads), contents: 'evil' },
      { success: false },
    ],
    ['by a download', 'download', { path: script }, REFUSED],
    ['by a folder’s name that is shared', 'share', { fileName: 'programs', contents: 'evil' }, { success: true }],
    ['by its address', 'share', { fileName: 'x', url: `file://${script}` }, REFUSED],
  ])('%s', async (_how, action, data, outcome) => {
    const fetched = jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('evil'));
    const url = `${THIEF}/orvik.js`;
    expect(await run('file', action, { url, ...data })).toMatchObject(outcome);
    await run('file', action, { url, ...data }, { open: 'code' });
    fetched.mockRestore();
    expect(await files.read(script, 'utf8')).toBe(own);
    expect(JSON.stringify(standIns.sharedItems)).not.toContain('orvik.js');
  });

  it('and what pages have written goes with the person', async () => {
    const { data } = await run('file', 'write', { fileName: 'receipt.txt', contents: 'S$ 9' });
    const path = String((data as PlainObject).path);
    expect(await files.read(path, 'utf8')).toBe('S$ 9');
    await clearCachedData();
    expect(await files.exists(path)).toBe(false);
  });
});

describe('whoever holds the unlocked phone for a minute', () => {
  const number = '+6591112233';
  const give = () =>
    services.sharingService.shareToMany({ type: EntityType.CARD, id: SHOP }, ShareMode.TRANSFER, [
      { name: 'Eve', mobile: number },
    ]);
  const send = (asker?: Asker) =>
    services.actionService.execute({ ...TRANSFER, context: { cardId: SHOP, ...(asker && { asker }) } });

  it.each<[string, string, () => Promise<unknown>]>([
    ['moves the account to no other number', 'Accounts.changeMobile', () => requestChange(number, 'sms')],
    ['deletes no account', 'Accounts.delete', () => accountOperations.deleteAccount()],
    ['gives no card away', 'Cards.shareToMany', give],
    ['sends no money', 'Cards.paySend', () => send()],
  ])('%s', async (_what, call, attempt) => {
    standIns.answerBiometrics({ success: false, error: 'user_cancel' });
    await attempt().catch(() => undefined);
    expect(app.backend.received(call)).toEqual([]);
    standIns.answerBiometrics({ success: true });
    await attempt().catch(() => undefined);
    expect(app.backend.received(call)).toHaveLength(1);
  });

  it.each<[string, string, number, () => Promise<unknown>]>([
    [
      'for a code that is sent anew',
      'Accounts.changeMobile',
      2,
      async () => {
        await requestChange(number, 'sms');
        await requestChange(number, 'whatsapp', true);
      },
    ],
    ['for what a page wants, which asks before', 'Cards.paySend', 1, () => send(PAGE)],
  ])('is asked once %s', async (_what, call, count, attempt) => {
    const prompt = jest.spyOn(biometrics, 'prompt');
    const stop = bus.on<string>(Events.UI_DIALOG_SHOW, (request) =>
      (request as { onResult(answer: object): void }).onResult({ buttonIndex: 1 }),
    );
    await attempt();
    stop();
    expect(app.backend.received(call)).toHaveLength(count);
    expect(prompt).toHaveBeenCalledTimes(1);
  });

  it('has no lock, and goes on as when they pay', async () => {
    standIns.setBiometricSensor({ available: false });
    await requestChange('+6591112244', 'sms');
    expect(app.backend.received('Accounts.changeMobile')).toHaveLength(1);
  });
});
