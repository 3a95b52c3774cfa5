import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { isRecentMixedPayload, recordRecentMixedPayload } from './duplicateGuard';

const store = openStore(MMKV_INSTANCE_IDS.NOTIFICATION_GUARD);
const ENTRIES = 'recent_mixed_payload_keys';
const START = new Date('2026-03-03T10:00:00Z').getTime();

beforeEach(() => {
  jest.useFakeTimers({ now: START });
  store.delete(ENTRIES);
});
afterEach(() => jest.useRealTimers());

const shown = (d: unknown) => recordRecentMixedPayload({ title: 'Two for one', data: { d } });

it.each<[string, unknown, unknown, boolean]>([
  ['a text', ' {"a":1} ', '{"a":1}', true],
  ['members in another order', { a: [1, { b: null }], c: 'x' }, { c: 'x', a: [1, { b: null }] }, true],
  ['a text that is written otherwise', '{"a": 1}', { a: 1 }, false],
  ['nothing', '  ', '  ', false],
  ['a number', 7, 7, false],
])('knows the copy of a message by its content: %s', (_what, first, second, isCopy) => {
  shown(first);
  expect(isRecentMixedPayload({ d: second })).toBe(isCopy);
});

it('forgets after two minutes, and what the phone did not show', () => {
  recordRecentMixedPayload({ data: { d: 'for the app' } });
  shown('early');
  jest.setSystemTime(START + 1);
  shown('late');
  jest.setSystemTime(START + 120_001);
  expect(['for the app', 'early', 'late'].map((d) => isRecentMixedPayload({ d }))).toEqual([false, false, true]);
  expect(JSON.parse(store.getString(ENTRIES) ?? '')).toEqual([{ key: 'late', at: START + 1 }]);
});

it('keeps the last 32, and can read anything', () => {
  store.set(ENTRIES, '{"not":"a list"}');
  for (let turn = 0; turn < 33; turn++) shown(`message ${turn}`);
  expect(['message 0', 'message 1', 'message 32'].map((d) => isRecentMixedPayload({ d }))).toEqual([false, true, true]);
});
