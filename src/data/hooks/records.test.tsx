import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import type { Message } from '@/data/records/message';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { useCard, useEffectiveCards } from './cards';
import {
  useAllDiscoverMessages,
  useDiscoverMessages,
  useDiscoverTopicCounts,
  useFilteredDiscoverMessages,
} from './discover';
import { RealmProvider } from './live';
import { useMessageInstancesByCard, useMessagesForCards } from './messages';
import { useOffersForCards } from './offers';
import { useAllPermissions, usePermission } from './permissions';
import { useCardMasterImage, useCurrentPerson, useIsPermissionGranted } from './persons';
import { useRewardsByCard } from './rewards';
import { useWidgetDataByCard, useWidgetDataListForCards } from './widgetData';

const times = { createdAt: new Date(0), modifiedAt: new Date(0) };
const owner = { ...times, personId: 'p', masterId: 'm', cardId: 'c' };
const PAST = new Date(1);
const FUTURE = new Date('2999-01-01');
let database: Database;

beforeEach(async () => {
  database = await openTestDatabase();
});
afterEach(() => {
  clearPartyServices();
  jest.restoreAllMocks();
});

const wrapper = ({ children }: { children: ReactNode }) => (
  <RealmProvider database={database}>{children}</RealmProvider>
);
const draw = <T,>(useHook: () => T) => renderHook(useHook, { wrapper }).result;
const store = (type: string, ...records: object[]) =>
  act(() => {
    database.write(() => records.map((record) => database.create(type, { ...owner, ...record }, 'modified')));
  });
const idsOf = (records: Iterable<{ id: string }>) => [...records].map(({ id }) => id).join('');

it('shows a card only for its id, and the wallet newest first', () => {
  store('Card', { id: 'a' }, { id: 'b', createdAt: PAST }, { id: 'h', hiddenAt: PAST });
  expect(draw(() => useCard('a')).current?.id).toBe('a');
  expect(draw(() => useCard()).current).toBeNull();
  const wallet = draw(useEffectiveCards);
  expect(idsOf(wallet.current)).toBe('ba');
  store('Card', { id: 'n', createdAt: FUTURE });
  expect(idsOf(wallet.current)).toBe('nba');
});

it.each([
  { type: 'Offer', useIds: () => useOffersForCards(['c']), ids: 'agd' },
  { type: 'Offer', useIds: () => useOffersForCards([]), ids: '' },
  { type: 'Message', useIds: () => useMessagesForCards(['c', 'x']), ids: 'agd' },
  { type: 'Reward', useIds: () => useRewardsByCard('c'), ids: 'ag' },
  { type: 'WidgetData', useIds: () => useWidgetDataByCard('c'), ids: 'ag' },
  { type: 'WidgetData', useIds: () => useWidgetDataListForCards(['c']), ids: 'agd' },
])('finds "$ids" among the $type records of cards', ({ type, useIds, ids }) => {
  const fields = { templateId: 't', key: 'k', levels: [{}] };
  store(type, { ...fields, id: 'a' }, { ...fields, id: 'g' }, { ...fields, id: 'd', deletedAt: PAST });
  store(type, { ...fields, id: 'o', cardId: 'other' });
  expect(idsOf(draw<Iterable<{ id: string }>>(useIds).current)).toBe(ids);
});

it('hides cancelled and withdrawn rewards', () => {
  const levels = [{}];
  store(
    'Reward',
    { id: 'a', levels },
    { id: 'b', levels, state: 'cancelled' },
    { id: 'c', levels, when: { withdrawn: PAST } },
  );
  expect(idsOf(draw(() => useRewardsByCard('c')).current)).toBe('a');
});

it("looks at a card's messages again after each fetch of messages", () => {
  const message = { templateId: 't' };
  store(
    'Message',
    { ...message, id: 'a' },
    { ...message, id: 'b', purgeTime: PAST },
    { ...message, id: 'c', purgeTime: FUTURE },
  );
  const views = draw(() => useMessageInstancesByCard('c'));
  const before = views.current;
  const fetched = (outcome: { model: string; success: boolean }) =>
    act(() => globalEventEmitter.emit(Events.SYNC_FETCH_COMPLETED, { ids: [], ...outcome }));
  expect(before.map(({ instance }) => instance.id)).toEqual(['a', 'c']);
  fetched({ model: 'Offer', success: true });
  fetched({ model: 'Message', success: false });
  expect(views.current).toBe(before);
  fetched({ model: 'Message', success: true });
  expect(views.current).not.toBe(before);
});

it("finds the one person, and a card master's first picture", () => {
  store('Person', { id: 'p' });
  store('CardMaster', { id: 'm', images: [{ front: 'front.png' }] }, { id: 'n', images: [{ front: '' }] });
  expect(draw(useCurrentPerson).current?.id).toBe('p');
  expect(['m', 'n', undefined].map((id) => draw(() => useCardMasterImage(id)).current)).toEqual([
    { uri: 'front.png' },
    null,
    null,
  ]);
});

describe('permissions', () => {
  const { CAMERA, CONTACTS } = PermissionFeature;
  const known = (feature: string, status: string) => ({ id: feature, feature, status, lastChecked: '' });

  it('are unknown until stored, then followed', () => {
    const camera = draw(() => usePermission(CAMERA));
    expect(camera.current).toMatchObject({ status: 'unknown', isGranted: false, canRequest: true, isLoading: false });
    store('Permission', known(CAMERA, 'limited'));
    expect(camera.current).toMatchObject({ status: 'limited', isGranted: true, canRequest: false });
    expect(draw(() => useIsPermissionGranted(CAMERA)).current).toBe(true);
  });

  it('are asked for by the signed-in mode, and by nobody outside it', async () => {
    const camera = draw(() => usePermission(CAMERA));
    expect(await camera.current.request()).toBe(false);
    expect(await camera.current.check()).toMatchObject({ feature: CAMERA, status: 'unknown' });
    const permissionRepository = {
      requestPermission: jest.fn(async () => true),
      checkPermission: async () => ({ status: 'blocked' }),
      refreshPermissions: jest.fn().mockRejectedValue(new Error('refused')),
    };
    setPartyServices({ permissionRepository } as unknown as PartyServices);
    await act(async () => {
      expect(await camera.current.request()).toBe(true);
      expect(await camera.current.check()).toMatchObject({ status: 'blocked', isBlocked: true });
      await expect(camera.current.refresh()).rejects.toThrow('refused');
    });
    expect(camera.current.isLoading).toBe(false);
    store('Permission', known(CAMERA, 'denied'), known(CONTACTS, 'blocked'));
    const all = draw(useAllPermissions);
    expect(all.current).toMatchObject({ grantedCount: 0, blockedCount: 1, requestableCount: 1 });
    permissionRepository.requestPermission.mockClear();
    await act(() => all.current.requestAll());
    expect(permissionRepository.requestPermission.mock.calls).toEqual([[CAMERA]]);
  });
});

describe('the Discover feed', () => {
  const item = (id: string, fields: object = {}) => ({ id, templateId: 't', kind: 'discover', ...fields });
  const scored = (relevanceScore: unknown) => ({ _personalize: JSON.stringify({ relevanceScore }) });

  it('shows what is liked or not judged, most relevant first, then newest', () => {
    store('Message', item('a', scored(0.2)), item('b', { ...scored(0.2), createdAt: PAST }), item('c', scored(0.9)));
    store('Message', item('d', { _personalize: 'no JSON' }), item('e', scored(-1)), item('f', scored('high')));
    store('Message', item('x', { _disliked: true }), item('y', { deletedAt: PAST }), item('z', { kind: 'message' }));
    const feed = draw(useAllDiscoverMessages);
    expect(idsOf(feed.current)).toBe('cbadfe');
    store('Message', item('c', { _disliked: true }), item('a', { _disliked: false }));
    expect(idsOf(feed.current)).toBe('badfe');
  });

  it('begins and ends with its messages, also while somebody looks', async () => {
    const [begin, end] = [Date.now() + 300, Date.now() + 900];
    store(
      'Message',
      item('a', { activeTime: new Date(begin), purgeTime: new Date(end) }),
      item('b', { purgeTime: PAST }),
    );
    const messages = [...database.objects<Message>('Message')];
    const shown = draw(() => [useDiscoverMessages(), idsOf(useFilteredDiscoverMessages(messages))]);
    expect(shown.current).toEqual([false, '']);
    await act(() => until(() => shown.current[0] === true));
    expect(shown.current).toEqual([true, 'a']);
    await act(() => until(() => shown.current[0] === false));
    expect(shown.current).toEqual([false, '']);
  });

  it("counts the tags of active messages and names them in the app's language, also when that changes", async () => {
    await globalI18nManager.init();
    const tags = { system: ['news', 'food'], category: ['food'] };
    const names = { system: { news: '新聞', food: 'food' }, category: { food: '美食' } };
    const globalize = { t: JSON.stringify({ 'zh-hant': { tags: names } }) };
    store('Message', item('a', { tags, globalize }), item('b', { tags: { system: ['news'], category: [] } }));
    store('Message', item('c', { tags, purgeTime: PAST }), item('d', { tags, activeTime: FUTURE }));
    const messages = [...database.objects<Message>('Message')];
    const counts = draw(() => useDiscoverTopicCounts(messages));
    expect(counts.current.tagLocalizedNames).toEqual({});
    await act(() => globalI18nManager.changeLanguage('zh-Hant'));
    expect(counts.current).toEqual({
      system: { news: 2, food: 1 },
      category: { food: 1 },
      tagLocalizedNames: { news: '新聞', food: '美食' },
    });
    const withTopic = (type: string, tag: string) =>
      idsOf(draw(() => useFilteredDiscoverMessages(messages, { type, tag })).current);
    expect([withTopic('system', 'news'), withTopic('category', 'news'), withTopic('category', 'food')]).toEqual([
      'ab',
      '',
      'a',
    ]);
    expect(idsOf(draw(() => useFilteredDiscoverMessages(messages)).current)).toBe('ab');
  });
});
