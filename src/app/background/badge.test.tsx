import { act } from '@testing-library/react-native';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { localNotifications } from '@/platform/notifications';
import { standIns } from '@/platform/standIns';
import { draw } from '@/shared/ui/testing/draw';
import { AppBadge } from './badge';

const notificationManager = { setBadgeCount: localNotifications.setBadge };
const BEFORE = new Date(1000);
const LATER = new Date('2999-01-01');
const owner = { createdAt: BEFORE, personId: 'p', masterId: 'm', cardId: 'c', templateId: 't', key: 'bag' };
let database: Database;

const store = (type: string, record: object) =>
  act(() => {
    database.write(() => database.create(type, { ...owner, ...record }));
  });
const show = () => draw(<AppBadge />, { database });
const badge = () => localNotifications.readBadge();

beforeEach(async () => {
  database = await openTestDatabase();
  setPartyServices({ notificationManager } as unknown as PartyServices);
  await localNotifications.setBadge(99);
  store('Card', { id: 'gone', deletedAt: BEFORE });
  store('Card', { id: 'hidden', hiddenAt: BEFORE });
});
afterEach(async () => {
  clearPartyServices();
  standIns.reset();
  jest.useRealTimers();
});

const unseen = { when: {} };
it.each([
  { type: 'Offer', record: { ...unseen, state: 'active' }, count: 1, why: 'it was never seen' },
  { type: 'Offer', record: { ...unseen, state: 'pending' }, count: 0, why: 'nobody can open it yet' },
  { type: 'Offer', record: { ...unseen, state: 'active', visible: false }, count: 0, why: 'its brand hides it' },
  { type: 'Offer', record: { ...unseen, state: 'active', purgeTime: BEFORE }, count: 0, why: 'it was cleared away' },
  { type: 'Offer', record: { ...unseen, state: 'active', cardId: 'hidden' }, count: 0, why: 'its card is hidden' },
  { type: 'Message', record: { ...unseen, cardId: 'hidden' }, count: 0, why: 'its card is hidden' },
  { type: 'Offer', record: { ...unseen, state: 'active', cardId: null }, count: 1, why: 'it needs no card' },
  { type: 'Offer', record: { ...unseen, state: 'active', cardId: 'gone' }, count: 0, why: 'its card is deleted' },
  { type: 'Offer', record: { when: { viewed: BEFORE }, state: 'active' }, count: 0, why: 'it was seen' },
  { type: 'Offer', record: { ...unseen, state: 'active', endTime: BEFORE }, count: 0, why: 'it is over' },
  { type: 'Reward', record: { ...unseen, state: 'active' }, count: 1, why: 'it was never seen' },
  { type: 'Reward', record: { ...unseen, state: 'active', startTime: LATER }, count: 0, why: 'it has not begun' },
  { type: 'Message', record: unseen, count: 1, why: 'it was never read' },
  { type: 'Message', record: { ...unseen, kind: 'discover' }, count: 0, why: 'the feed is nobody’s mail' },
  { type: 'WidgetData', record: { badge: { unread: 2 } }, count: 2, why: 'a widget counts itself' },
  { type: 'WidgetData', record: { badge: { unread: -3 } }, count: 0, why: 'no widget takes anything away' },
  { type: 'WidgetData', record: { key: 'offer', badge: { unread: 2 } }, count: 0, why: 'offers are counted already' },
])('counts $count for a $type: $why', async ({ type, record, count }) => {
  show();
  store(type, record);
  expect(await badge()).toBe(count);
});

it('leaves out what has ended when the app goes away', async () => {
  jest.useFakeTimers({ now: 5000 });
  show();
  store('Offer', { ...unseen, state: 'active', endTime: new Date(6000) });
  expect(await badge()).toBe(1);
  jest.setSystemTime(7000);
  standIns.sendToBackground();
  expect(await badge()).toBe(0);
});
