import { act, fireEvent, renderHook, screen } from '@testing-library/react-native';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { formatDateTime } from '@/core/time/formatDateTime';
import { RealmProvider } from '@/data/hooks/live';
import type { Row } from '@/data/records/base/rows';
import { type Message, MessageModel } from '@/data/records/message';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { MessageCoverCard } from './MessageCoverCard';
import { createMessageRepositoryService } from './messageRepository';
import { messageHTMLCache } from './pageCache';
import { showMessage, useMessageReactions } from './screen/showMessage';

let database: Database;
let opened: unknown[];
let stop: () => void;

beforeEach(async () => {
  await globalI18nManager.init();
  resetGlobalThrottle();
  database = await openTestDatabase();
  const messageRepository = createMessageRepositoryService(bus);
  setPartyServices({ messageRepository } as unknown as PartyServices);
  opened = [];
  stop = bus.on(Events.NAVIGATION_REQUESTED, (request) => opened.push(request));
});
afterEach(() => {
  stop();
  clearPartyServices();
  jest.restoreAllMocks();
});

function show(row: Row): void {
  const usual = { templateId: 'template-1', sender: { name: 'Tea' }, cover: {}, body: {}, globalize: {}, when: {} };
  database.write(() => MessageModel.create(database, { ...usual, subject: 'First flush', ...row, id: 'letter' }));
  draw(<MessageCoverCard messageId="letter" />, { database });
}
const stored = () => database.objectForPrimaryKey<{ _liked: boolean; when: object }>('Message', 'letter');
const names = () => screen.queryAllByRole('button').map(({ props }) => props.accessibilityLabel);

it.each([
  { kind: 'message', buttons: ['First flush', 'Like, First flush'] },
  { kind: 'discover', buttons: ['First flush, Tea', 'Like, First flush', 'Share, First flush'] },
  { kind: 'receipt', buttons: ['First flush'] },
])('offers what can be done with a $kind', ({ kind, buttons }) => {
  show({ kind, body: { html: 'https://a.test/page.html' } });
  expect(names()).toEqual(buttons);
});

describe('the time since it was sent', () => {
  const MINUTE = 60_000;
  const DAY = 1440 * MINUTE;
  beforeEach(() => void jest.spyOn(Date, 'now').mockReturnValue(new Date('2025-08-17T12:00:00').getTime()));
  afterEach(() => formatDateTime.locale('en'));

  it.each([
    { ago: -MINUTE, text: 'just now' },
    { ago: MINUTE, text: '1 minute ago' },
    { ago: 25 * 60 * MINUTE, text: '1 day ago' },
    { ago: 8 * DAY, text: '1 week ago' },
    { ago: 27 * DAY, text: '3 weeks ago' },
    { ago: 8 * DAY, locale: 'zh-hk', text: '1 週前' },
    { ago: 8 * DAY, locale: 'ja', text: '8日前' },
    { ago: 30 * DAY, text: 'Jul 18' },
    { ago: 300 * DAY, text: 'Oct 21, 2024' },
  ])('is told as "$text"', ({ ago, locale = 'en', text }) => {
    formatDateTime.locale(locale);
    show({ when: { sent: new Date(Date.now() - ago) } });
    expect(screen.getByText(text)).toBeTruthy();
  });
});

it('is no button where nothing lies behind it', () => {
  show({ kind: 'receipt' });
  expect(names()).toEqual([]);
  expect(screen.getByRole('img', { name: 'First flush' })).toBeTruthy();
});

it('keeps a like, and takes it back', async () => {
  show({});
  const press = async () => {
    resetGlobalThrottle();
    await act(async () => fireEvent.press(screen.getByRole('button', { name: 'Like, First flush' })));
  };
  await press();
  expect(stored()?._liked).toBe(true);
  expect(screen.getByRole('button', { name: 'Like, First flush', selected: true })).toBeTruthy();
  await press();
  expect(stored()?._liked).toBe(false);
});

it('takes a like back for a dislike, and likes nothing that is disliked', async () => {
  show({ _liked: true });
  const { result } = renderHook(() => useMessageReactions('letter'), {
    wrapper: ({ children }) => <RealmProvider database={database}>{children}</RealmProvider>,
  });
  await act(async () => result.current.handleDislike());
  expect(stored()).toMatchObject({ _liked: false, _disliked: true });
  await act(async () => result.current.handleLike());
  expect(stored()).toMatchObject({ _liked: false, _disliked: true });
  draw(<MessageCoverCard messageId="letter" />, { database });
  expect(screen.getByRole('button', { name: 'Disliked, First flush' })).toBeTruthy();
  await act(async () => result.current.handleDislike());
  expect(stored()).toMatchObject({ _liked: false, _disliked: false });
});

it('opens at once, however long its page takes, and counts as read then', async () => {
  jest.spyOn(messageHTMLCache, 'prefetchBody').mockReturnValue(new Promise(() => undefined));
  show({ body: { html: 'https://a.test/page.html' } });
  const message = database.objectForPrimaryKey<Message>('Message', 'letter');
  if (message) await act(() => showMessage(message));
  expect(opened).toMatchObject([{ route: 'MessageScreen', params: { messageId: 'letter' } }]);
  expect(stored()?.when).toMatchObject({ viewed: expect.any(Date) });
});
