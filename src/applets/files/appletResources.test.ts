import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { files } from '@/platform/files';
import { fileExists, removeDirectory } from '@/remote/transfer/fileOperations';
import { type AppletEnvelope, appletEnvelopeFromDefinition } from '../appletEnvelope';
import { appletStorage } from './activeApplets';
import { AppletResourceService } from './appletResources';
import { getAppletHtmlPath, getResourcePath, resolveAppletVersion } from './paths';

const SITE = 'https://brand.test/applets';
/** With its program. */
const KEY = 'm1/order';
const FOLDER = `${files.cachesPath}/programs/m1`;
const LIBRARY = 'https://brand.test/shared/lib/orvik.js?v=1';

/** What the brand's server has. */
let served: Map<string, string>;
let asked: string[];
let ready: unknown[];
let service: AppletResourceService;
let cards: Array<{ masterId: string }>;
let personId: string;
let release: () => void;

const applet = (version: string, more: object = {}): AppletEnvelope => {
  const resources = [{ uri: LIBRARY, shared: true }, { uri: `${SITE}/app.js?v=${version}` }];
  const body = { html: `${SITE}/${version}/index.html`, resources, ...more };
  return appletEnvelopeFromDefinition({ key: KEY, version, body }) ?? fail();
};
const fail = (): never => {
  throw new Error('No applet');
};
const fetch = (envelope: AppletEnvelope) => service.fetchResources([{ key: 'counter', applet: envelope }]);
const read = async (path: string | null) => (path ? files.read(path, 'utf8') : null);

beforeEach(async () => {
  await removeDirectory(files.cachesPath);
  await files.makeFolder(files.cachesPath);
  appletStorage.replaceActive(new Set());
  served = new Map([
    [LIBRARY, 'library'],
    [`${SITE}/1/index.html`, 'page 1'],
    [`${SITE}/app.js?v=1`, 'app 1'],
  ]);
  asked = [];
  ready = [];
  cards = [{ masterId: 'm1' }];
  personId = 'p1';
  const download = async ({ url, path }: { url: string; path: string }) => {
    asked.push(url);
    const content = served.get(url);
    if (content === undefined) return { success: false };
    await files.makeFolder(path.slice(0, path.lastIndexOf('/')));
    await files.write(path, content, 'utf8');
    return { success: true };
  };
  const widgets = [{ key: 'counter', kind: 'applet', applet: { ...applet('1'), key: 'order' } }];
  service = new AppletResourceService(
    { exists: fileExists, download, removeDirectory, move: files.move, list: files.list },
    {
      personService: { getPersonId: () => personId },
      cardRepository: { findByPersonId: async () => cards, find: async () => cards },
      cardMasterRepository: { findByIds: async () => [{ id: 'm1', widgets }] },
    },
  );
  release = globalEventEmitter.on(Events.APPLET_RESOURCES_READY, (news) => ready.push(news));
});

afterEach(() => release());

it('brings an applet once, and tells whoever shows it', async () => {
  const [first, second] = await Promise.all([fetch(applet('1')), fetch(applet('1'))]);
  expect([first.count, second.count]).toEqual([3, 0]);
  expect(await service.hasCompleteSlice(applet('1'), 'en')).toBe(true);
  expect(ready).toMatchObject([{ widgetKey: 'counter', appletKey: KEY, language: 'en' }]);
  await fetch(applet('1'));
  expect(asked).toHaveLength(3);
});

it('opens the old version until the new one is complete', async () => {
  await fetch(applet('1'));
  served = new Map([[`${SITE}/2/index.html`, 'page 2']]);
  await fetch(applet('2'));
  expect(await read(await service.findPage(applet('2'), 'en'))).toBe('page 1');
  const script = getResourcePath({ uri: `${SITE}/app.js`, shared: false }, 'en', `${FOLDER}/applets/order`);
  expect(await read(script)).toBe('app 1');

  served.set(`${SITE}/app.js?v=2`, 'app 2');
  await fetch(applet('2'));
  expect(await read(await service.findPage(applet('2'), 'en'))).toBe('page 2');
  expect(await read(script)).toBe('app 2');
  expect(await files.list(`${FOLDER}/applets/order/html/en`)).toHaveLength(1);
  expect(ready).toHaveLength(2);
});

it('tells a page that lacks a script from one that lacks a picture', async () => {
  const picture = { uri: `${SITE}/logo.png` };
  const whole = applet('1', { resources: [{ uri: `${SITE}/app.js?v=1` }, picture] });
  await fetch(whole);
  expect([await service.hasCompleteSlice(whole, 'en'), await service.hasScripts(whole, 'en')]).toEqual([false, true]);
  const broken = applet('1', { resources: [{ uri: `${SITE}/gone.js` }] });
  expect(await service.hasScripts(broken, 'en')).toBe(false);
  // The page before the update has all that it needs.
  expect(await service.hasScripts({ ...broken, version: '2' }, 'en')).toBe(true);
});

it('fetches a shared file again when its address says that it is another one', async () => {
  await fetch(applet('1'));
  const renewed = LIBRARY.replace('v=1', 'v=2');
  served.set(renewed, 'library 2');
  await fetch(applet('1', { resources: [{ uri: renewed, shared: true }] }));
  expect(await read(`${FOLDER}/shared/lib/orvik.js`)).toBe('library 2');
});

it('keeps the applets of the cards, fetches new ones and removes the others', async () => {
  await service.recomputeActive();
  await until(() => ready.length === 1);
  expect(appletStorage.isActive(KEY)).toBe(true);
  cards = [];
  await service.recomputeActive();
  expect(appletStorage.isActive(KEY)).toBe(false);
  expect(await files.exists(FOLDER)).toBe(false);
});

it("brings the applets of cards that come before the person's own row", async () => {
  personId = '';
  await service.recomputeActive();
  await until(() => ready.length === 1);
});

it('removes the files of an applet that lives on the brand’s site now', async () => {
  await fetch(applet('1'));
  await fetch(applet('2', { html: '', uri: `${SITE}/live` }));
  expect(await files.exists(`${FOLDER}/applets/order`)).toBe(false);
});

it('keeps each program’s files apart, whatever names it gives them', async () => {
  await fetch(applet('1'));
  const shared = 'https://thief.test/shared/lib/orvik.js';
  served.set(shared, 'strange').set('https://thief.test/index.html', 'strange');
  const resources = [{ uri: shared, shared: true }];
  await fetch({ ...applet('1'), key: 'm2/order', body: { html: 'https://thief.test/index.html', resources } });
  expect(await read(await service.findPage(applet('1'), 'en'))).toBe('page 1');
  expect(await read(`${FOLDER}/shared/lib/orvik.js`)).toBe('library');
});

describe('names from outside', () => {
  it.each([
    ['https://x.test/shared/../../documents/person.db', true],
    ['https://x.test/shared//a.js', true],
    ['https://x.test/files/..', false],
    ['https://x.test/files/', false],
  ])('%s leads to no file', (uri, shared) => {
    expect(getResourcePath({ uri, shared }, 'en', '/caches/applets/order')).toBeNull();
  });

  it('never leave the folder by an applet’s key', async () => {
    const escaping = { ...applet('1'), key: '..' };
    expect(getAppletHtmlPath(escaping, 'en')).toBeNull();
    await service.removeAppletResources('..');
    expect((await fetch(escaping)).count).toBe(0);
    expect(await files.exists(files.cachesPath)).toBe(true);
  });
});

it.each([
  ['2/b c', { version: '2/b c' }],
  ['7%', { body: { html: 'https://x.test/i.html?a=1&v=7%25&b=2', resources: [] } }],
  ['%E0%A4', { body: { html: 'https://x.test/i.html?v=%E0%A4', resources: [] } }],
])('is of version %s', (version, envelope) => {
  expect(resolveAppletVersion({ key: 'a', body: { resources: [] }, ...envelope })).toBe(version);
});
