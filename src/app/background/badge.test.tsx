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
  store('CardMaster', {
    id: 'm',
    modifiedAt: BEFORE,
    widgets: ['offer', 'message', 'reward'].map((kind) => ({ kind, key: kind })),
  });
  store('CardMaster', {
    id: 'bare',
    modifiedAt: BEFORE,
    widgets: [
      { kind: 'bag', key: 'bag' },
      { kind: 'ticket', key: 'ticket' },
    ],
  });
  store('Card', { id: 'c' });
  store('Card', { id: 'bare', masterId: 'bare' });
  store('Card', { id: 'given', state: 'transferring' });
  store('Card', { id: 'gone', deletedAt: BEFORE });
  store('Card', { id: 'hidden', hiddenAt: BEFORE });
});
afterEach(async () => {
  clearPartyServices();
  standIns.reset();
  jest.useRealTimers();
});

const offer = { when: {}, kind: 'voucher', state: 'active' };
const stamps = { when: {}, state: 'active', levels: [{}] };
it.each([
  { type: 'Offer', record: offer, count: 1, why: 'it was never seen' },
  { type: 'Offer', record: { ...offer, state: 'pending' }, count: 0, why: 'nobody can open it yet' },
  { type: 'Offer', record: { ...offer, visible: false }, count: 0, why: 'its brand hides it' },
  { type: 'Offer', record: { ...offer, purgeTime: BEFORE }, count: 0, why: 'it was cleared away' },
  { type: 'Offer', record: { ...offer, cardId: 'hidden' }, count: 0, why: 'its card is hidden' },
  { type: 'Offer', record: { ...offer, cardId: null }, count: 1, why: 'it needs no card' },
  { type: 'Offer', record: { ...offer, cardId: 'gone' }, count: 0, why: 'its card is deleted' },
  { type: 'Offer', record: { ...offer, cardId: 'given' }, count: 0, why: 'its card is on its way to a friend' },
  { type: 'Offer', record: { ...offer, cardId: 'bare' }, count: 0, why: 'its card leads to tickets alone' },
  { type: 'Offer', record: { ...offer, kind: 'ticket', cardId: 'bare' }, count: 1, why: 'its card leads to tickets' },
  { type: 'Offer', record: { ...offer, when: { viewed: BEFORE } }, count: 0, why: 'it was seen' },
  { type: 'Offer', record: { ...offer, endTime: BEFORE }, count: 0, why: 'it is over' },
  { type: 'Reward', record: stamps, count: 1, why: 'it was never seen' },
  { type: 'Reward', record: { ...stamps, startTime: LATER }, count: 0, why: 'it has not begun' },
  { type: 'Reward', record: { ...stamps, purgeTime: BEFORE }, count: 0, why: 'it was cleared away' },
  { type: 'Message', record: { when: {} }, count: 1, why: 'it was never read' },
  { type: 'Message', record: { when: {}, visible: false }, count: 0, why: 'its brand hides it' },
  { type: 'Message', record: { when: {}, cardId: 'hidden' }, count: 0, why: 'its card is hidden' },
  { type: 'Message', record: { when: {}, kind: 'discover' }, count: 0, why: 'the feed is nobody’s mail' },
  { type: 'WidgetData', record: { badge: { unread: 2 } }, count: 2, why: 'a widget counts itself' },
  { type: 'WidgetData', record: { badge: { unread: -3 } }, count: 0, why: 'no widget takes anything away' },
  { type: 'WidgetData', record: { key: 'offer', badge: { unread: 2 } }, count: 0, why: 'offers are counted already' },
])('counts $count for a $type: $why', async ({ type, record, count }) => {
  show();
  store(type, record);
  expect(await badge()).toBe(count);
});

it('counts anew when something begins or ends, also while nobody looks', async () => {
  jest.useFakeTimers({ now: 5000 });
  database = await openTestDatabase();
  store('Card', { id: 'c' });
  show();
  store('Offer', { ...offer, endTime: new Date(6000) });
  store('Message', { when: {}, activeTime: new Date(7000) });
  const counts = [await badge()];
  for (const _second of [6, 7, 8]) {
    await act(() => jest.advanceTimersByTimeAsync(1000));
    counts.push(await badge());
  }
  expect(counts).toEqual([1, 1, 0, 1]);
  // Timers rest while the app is away.
  store('Message', { when: {}, activeTime: new Date(9000) });
  jest.setSystemTime(10_000);
  standIns.sendToBackground();
  expect(await badge()).toBe(2);
});
