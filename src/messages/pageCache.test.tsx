import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import type { Message } from '@/data/records/message';
import { files } from '@/platform/files';
import { fileExists, removeDirectory, writeFile } from '@/remote/transfer/fileOperations';
import { messageHTMLCache } from './pageCache';
import { filesOf, noteOrigin } from './pages/pageFiles';
import { type PageSource, readPageSource } from './pages/pageSource';
import { getMessagesRoot } from './pages/paths';
import { forgetMessagePages } from './store/session';

const PAGE = '<html><head></head><body><img src="<%= PATH.RSRC %>a.webp"><%= DATA.personalize.name %></body></html>';

const letter = (more: object = {}): Message =>
  ({
    id: 'letter',
    templateId: 't',
    cardId: 'card',
    cover: { html: 'https://a.test/cover.html' },
    body: { html: 'https://a.test/body.html', _resources: JSON.stringify([{ uri: 'https://a.test/a.webp' }]) },
    globalize: { default: 'en' },
    when: {},
    _personalize: '{"name":"Mia"}',
    ...more,
  }) as unknown as Message;

/** Stands for the download of files, which tests with a screen can't make. */
const server = { isReachable: true, pictures: false, fetches: 0 };

async function fetchPages(sources: readonly PageSource[], { all = false } = {}): Promise<{ count: number }> {
  server.fetches += 1;
  if (!server.isReachable) return { count: 0 };
  for (const source of sources) {
    const [page, ...others] = filesOf(source);
    for (const file of [...(page ? [page] : []), ...(all && server.pictures ? others : [])]) {
      await writeFile({ path: file.path, contents: PAGE });
      noteOrigin(file);
      fileExists.invalidate(file.path);
    }
  }
  return { count: 1 };
}

beforeEach(async () => {
  await globalI18nManager.init();
  Object.assign(server, { isReachable: true, pictures: false, fetches: 0 });
  setPartyServices({
    personService: { getPersonId: () => 'mia' },
    settingsService: { getAppSettings: () => undefined },
    cardRepository: { findById: async () => ({ masterId: 'master' }) },
    messageResourceService: { fetchPages },
  } as unknown as PartyServices);
});
afterEach(async () => {
  await forgetMessagePages();
  clearPartyServices();
});

const read = async (message: Message): Promise<string> => {
  const page = await messageHTMLCache.prefetchBody(message);
  return page ? files.read(page.address, 'utf8') : '';
};

it('makes a page once, also for two who ask, and keeps it when the message is only read', async () => {
  const [one, other] = await Promise.all([letter(), letter()].map((message) => messageHTMLCache.prefetchBody(message)));
  expect(one).toBe(other);
  const viewed = letter({ when: { viewed: new Date() }, modifiedAt: new Date() });
  expect(await messageHTMLCache.prefetchBody(viewed)).toBe(one);
  expect(await read(viewed)).toContain('Mia');
  expect(await read(letter({ _personalize: '{"name":"Ann"}' }))).toContain('Ann');
});

it('takes pictures from the server until they are here, and then without a network', async () => {
  expect(await read(letter())).toContain('src="https://a.test/a.webp"');
  await until(() => server.fetches === 2);
  server.pictures = true;
  messageHTMLCache.clear();
  await read(letter());
  await until(async () => (await read(letter())).includes(`src="file://${getMessagesRoot()}`));
  server.isReachable = false;
  messageHTMLCache.clear();
  expect(await read(letter())).toContain(`src="file://${getMessagesRoot()}`);
});

it('has no page while there is neither file nor network, and tries again when asked', async () => {
  server.isReachable = false;
  expect(await messageHTMLCache.prefetchBody(letter())).toBeNull();
  server.isReachable = true;
  expect(await read(letter())).toContain('Mia');
  expect(readPageSource(letter({ body: { html: '' } }), 'body')).toBeNull();
});

it('shows a page that stays with its server as one of there', async () => {
  const body = {
    html: 'https://a.test/x/body.html?k=1',
    _param: '{"remoteOrigin":true}',
    _resources: '[{"uri":"https://a.test/a.webp"}]',
  };
  const page = await read(letter({ body }));
  expect(page).toContain('<base href="https://a.test/x/">');
  expect(page).toContain('src="https://a.test/a.webp"');
});

it('leaves nothing of a person who signs out while a page is made', async () => {
  const made = messageHTMLCache.prefetchBody(letter());
  const forgotten = forgetMessagePages();
  expect(await made).toBeNull();
  await forgotten;
  const root = `${getMessagesRoot()}/card/letter/html/body`;
  expect((await files.list(root).catch(() => [])).filter((name) => name.startsWith('shown'))).toEqual([]);
  await removeDirectory(getMessagesRoot());
});
