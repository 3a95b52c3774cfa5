import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Message } from '@/data/records/message';
import { files } from '@/platform/files';
import { startTestMessages, type TestMessages } from '../testing/messages';
import { filesOf } from './pageFiles';
import { readPageSource } from './pageSource';
import { getMessagesRoot, type MessagePart } from './paths';

let app: TestMessages;
beforeEach(async () => {
  app = await startTestMessages();
});

const pathsOf = (message: Message, part: MessagePart, language?: string): string[] => {
  const source = readPageSource(message, part, language);
  return (source ? filesOf(source) : []).map(({ path }) => path.replace(`${getMessagesRoot()}/`, ''));
};
const isStored = (path: string) => files.exists(`${getMessagesRoot()}/${path}`);
const downloads = (name: string) => app.backend.received().filter((call) => call.name.includes(name)).length;

it('fetches pages first and pictures when all is wanted, and says so once for each page', async () => {
  const message = app.message('The Huila');
  const [page = '', style = '', script = '', picture = ''] = pathsOf(message, 'body');
  const told: unknown[] = [];
  const stop = bus.on(Events.MESSAGE_RESOURCES_READY, ({ messageId, type }) => {
    if (messageId === message.id) told.push(type);
  });
  await app.resources.fetchResources([message]);
  expect(await Promise.all([page, style, script, picture].map(isStored))).toEqual([true, true, true, false]);
  expect(told.sort()).toEqual(['body', 'cover']);
  await app.resources.fetchResources([message], { all: true });
  expect(await isStored(picture)).toBe(true);
  expect(await app.resources.fetchResources([message], { all: true })).toEqual({ count: 0 });
  stop();
  expect(downloads('shared')).toBeLessThanOrEqual(2);
});

it('fetches the page itself at once, whatever its address ends with', async () => {
  const source = readPageSource(app.message('The Huila'), 'body');
  if (!source) throw new Error('The message has a page');
  const page = { ...source, url: `${app.backend.url}/sites/orvik/codes?key=1`, files: [] };
  expect(await app.resources.fetchPages([page])).toEqual({ count: 1 });
});

it('has a page for each language, with the files that belong to it', () => {
  const message = app.message('The Huila');
  const [page = '', ...others] = pathsOf(message, 'cover', 'JA');
  expect(page).toMatch(/\/html\/cover\/ja\/cover\.ja\.html$/);
  expect(others).toEqual([expect.stringMatching(/\/resources\/cover\/ja\/morrowbean-hero\.webp$/)]);
  expect(pathsOf(message, 'cover', 'ko')[0]).toMatch(/\/html\/cover\/en\/cover\.html$/);
});

it('keeps the files of another version apart, and removes those that nobody needs', async () => {
  const message = app.message('The Huila');
  await app.resources.fetchResources([message]);
  const [before = '', style = ''] = pathsOf(message, 'body');
  app.backend.records.put({ id: message.id, _model: 'message', when: { rsrcUpdated: new Date().toISOString() } }, null);
  await app.sync();
  const [after = ''] = pathsOf(app.message('The Huila'), 'body');
  expect(after).not.toBe(before);
  await app.resources.fetchResources([app.message('The Huila')]);
  await app.resources.sweepOrphanResources([app.message('The Huila')]);
  expect([await isStored(before), await isStored(after)]).toEqual([false, true]);
  expect(await isStored(style)).toBe(true);
  await app.resources.removeMessageResources(message.id);
  expect(await isStored(after)).toBe(false);
});

it("keeps each sender's files apart, whatever names they have", () => {
  const body = { html: 'https://a.test/page.html', _resources: '[{"uri":"https://a.test/orvik.js","shared":true}]' };
  const [one, other] = ['c1', 'c2'].map((cardId) => pathsOf({ id: 'm', cardId, body } as unknown as Message, 'body'));
  expect(one).toEqual(['c1/m/html/body/en/page.html', 'c1/shared/resources/orvik.js']);
  expect(other).toEqual(['c2/m/html/body/en/page.html', 'c2/shared/resources/orvik.js']);
});

it.each([
  { id: '..', html: 'https://a.test/page.html' },
  { id: 'shared', html: 'https://a.test/page.html' },
  { id: 'm', cardId: '../programs', html: 'https://a.test/page.html' },
  { id: 'm', html: 'https://a.test/' },
  { id: 'm', html: 'https://a.test/page.html', globalize: { default: '../..' } },
])('has no place for files that would lie elsewhere: %p', ({ html, ...message }) => {
  expect(pathsOf({ ...message, cover: { html } } as unknown as Message, 'cover')).toEqual([]);
});

it('leaves nothing behind of somebody who signs out while it is fetching', async () => {
  const message = app.message('The Huila');
  app.backend.faults.add({ call: 'File/pages', fault: { kind: 'delay', ms: 200 } });
  const fetched = app.resources.fetchResources([message]);
  app.resources.dispose();
  expect(await fetched).toEqual({ count: 0 });
  expect(await Promise.all(pathsOf(message, 'body').map(isStored))).toEqual([false, false, false, false]);
});
