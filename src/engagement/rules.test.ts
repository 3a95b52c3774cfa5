import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { primerStates } from './primerState';
import { dismissUpdate, UpdateChecks } from './updates/updateChecks';

const NOW = Date.UTC(2026, 5, 1);
const DAY = 24 * 3_600_000;
const store = openStore(MMKV_INSTANCE_IDS.ENGAGEMENT);

beforeEach(() => {
  store.clearAll();
  jest.useFakeTimers({ now: NOW });
});
afterEach(() => jest.useRealTimers());

const check = (type: string, latest: string) => ({ type, current: '1.0.0', latest });

it('recommends a version again after a week, and a newer one at once', () => {
  const bus = new OrvikEventEmitter();
  const updates = new UpdateChecks(bus);
  const isOffered = (latest: string): boolean => {
    bus.emit(Events.UPDATE_AVAILABLE, check('recommended', latest));
    return updates.next() !== null;
  };
  expect(isOffered('1.1.0')).toBe(true);
  dismissUpdate('1.1.0');
  jest.setSystemTime(NOW + 7 * DAY - 1);
  expect([isOffered('1.1.0'), isOffered('1.2.0')]).toEqual([false, true]);
  jest.setSystemTime(NOW + 7 * DAY);
  expect(isOffered('1.1.0')).toBe(true);
});

it('keeps to a needed version, whatever is recommended later', () => {
  const bus = new OrvikEventEmitter();
  const updates = new UpdateChecks(bus);
  for (const [type, latest] of [
    ['force', '2.0.0'],
    ['recommended', '2.1.0'],
    ['force', '2.2.0'],
  ] as const) {
    bus.emit(Events.UPDATE_AVAILABLE, check(type, latest));
  }
  dismissUpdate('2.2.0');
  expect(updates.next()).toMatchObject({ type: 'force', latest: '2.2.0' });
});

it('asks for a permission once a week, and again when it was taken back', () => {
  const { notifications } = primerStates;
  expect(notifications.isInCooldown()).toBe(false);
  notifications.recordDismissal();
  jest.setSystemTime(NOW + 7 * DAY - 1);
  expect([notifications.isInCooldown(), notifications.getRemainingCooldown()]).toEqual([true, 1]);
  jest.setSystemTime(NOW + 7 * DAY);
  expect(notifications.isInCooldown()).toBe(false);
  notifications.markCompleted();
  jest.setSystemTime(NOW + 90 * DAY);
  expect(notifications.isInCooldown()).toBe(true);
  notifications.resetForPermissionRevoked();
  expect(notifications.getRemainingCooldown()).toBe(7 * DAY);
  notifications.resetForPermissionRevoked();
  jest.setSystemTime(NOW + 97 * DAY);
  expect(notifications.isInCooldown()).toBe(false);
});

it.each(['{', '[]', '{"completed":"yes","lastDismissedAt":12}', '{"lastDismissedAt":"x"}'])(
  'takes %s for nothing',
  (text) => {
    store.set('location-primer-state', text);
    expect(primerStates.location.getState()).toEqual({ completed: false, lastDismissedAt: null });
  },
);
