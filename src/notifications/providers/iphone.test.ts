import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { standIns } from '@/platform/standIns';
import { getPlatformPushProvider } from '@/settings/installation/pushTokens';
import { hasBadgeManagementCapability } from './provider';
import { createProvider, getAvailableProviders } from './providers';

jest.mock('@/platform/device', () => {
  const { deviceFacts } = jest.requireActual('@/platform/device');
  return { deviceFacts: { ...deviceFacts, platform: 'ios' } };
});

it("takes messages of Apple's service, each once however often it was sent", async () => {
  expect([getPlatformPushProvider(), getAvailableProviders()]).toEqual(['apns', ['notifee', 'apns']]);
  const provider = await createProvider('apns');
  await provider.initialize();
  expect(hasBadgeManagementCapability(provider)).toBe(true);

  const opened: unknown[] = [];
  globalEventEmitter.on(Events.NOTIFICATION_OPENED, ({ notification: { title, body, provider: by } }) =>
    opened.push([title, body, by]),
  );
  const open = (id: string, data: object) => standIns.pressPush({ id, body: 'New offer', data: { ...data } });
  open('a', { payload: '{"id":"m1","nav":{"route":[]}}' });
  open('b', { id: 'm1' });
  open('c', {});
  open('d', {});
  expect(opened).toEqual(Array(3).fill(['', 'New offer', 'apns']));
  provider.cleanup();
});
