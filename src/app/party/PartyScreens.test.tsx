/** What lies beside the screens comes after the first of them is drawn, and must not miss what happens until then. */
import { act, render } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { localNotifications } from '@/platform/notifications';
import { standIns } from '@/platform/standIns';
import { PartyScreens } from './PartyScreens';

// The screens themselves have tests of their own.
jest.mock('../navigation/PartyNavigator', () => ({ PartyNavigator: () => null }));

const METRICS = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, left: 0, right: 0, bottom: 0 } };
let database: Database;

beforeEach(async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate'] });
  database = await openTestDatabase();
  const notificationManager = { setBadgeCount: localNotifications.setBadge };
  setPartyServices({ notificationManager } as unknown as PartyServices);
  await localNotifications.setBadge(9);
});
afterEach(() => {
  clearPartyServices();
  standIns.reset();
  jest.useRealTimers();
});

it.each([
  ['stays', () => jest.advanceTimersByTime(1000)],
  // Timers rest from then on.
  ['leaves at once', () => standIns.sendToBackground()],
])('counts on the icon what came before the first screen was drawn, when the person %s', async (_what, goOn) => {
  render(
    <SafeAreaProvider initialMetrics={METRICS}>
      <PartyScreens database={database} authState={{ isAuthenticated: true, onboarded: true, personId: 'p' }} />
    </SafeAreaProvider>,
  );
  database.write(() =>
    database.create('Message', { id: 'm', personId: 'p', templateId: 't', when: {}, createdAt: new Date(1000) }),
  );
  expect(await localNotifications.readBadge()).toBe(9);
  await act(async () => goOn());
  expect(await localNotifications.readBadge()).toBe(1);
});
