import { localNotifications } from './index';
import type { NotificationEvent } from './types';

type Shown = { id: string; title: string; data: Record<string, string>; android: Record<string, unknown> };
interface Told {
  type: number;
  detail: { notification: Shown; pressAction?: { id: string } };
}
const mockShown: Shown[] = [];
const mockLibrary = { inFront: (_event: Told): void => undefined, startedBy: null as Told['detail'] | null };
const mockChannels: Record<string, object> = {};
const mockSystem = {
  getConstants: () => ({ ANDROID_API_LEVEL: 36 }),
  getChannel: async (id: string) => mockChannels[id] ?? null,
  createChannel: async ({ sound, ...channel }: { id: string; sound?: string }) => {
    mockChannels[channel.id] = { ...channel, blocked: false, ...(sound && { sound, soundURI: `android://${sound}` }) };
  },
  getInitialNotification: async () => mockLibrary.startedBy,
  displayNotification: async (notification: Shown) => void mockShown.push(notification),
};

jest.mock('react-native', () => ({
  Platform: { OS: 'android' },
  AppRegistry: {
    tasks: {},
    registerHeadlessTask(name: string, task: () => never) {
      this.tasks = { ...this.tasks, [name]: task };
    },
  },
  AppState: { addEventListener: () => undefined },
  TurboModuleRegistry: { get: () => mockSystem, getEnforcing: () => mockSystem },
  NativeEventEmitter: class {
    addListener(_name: string, hear: (event: Told) => void) {
      mockLibrary.inFront = hear;
    }
  },
}));
jest.mock('../keyValue', () => jest.requireActual('../keyValue/index.web'));
let mockTime = 0;
jest.mock('../clock', () => ({ clock: { deviceNow: () => ++mockTime } }));
jest.mock('expo-notifications', () => ({ setNotificationHandler: () => undefined }));
jest.mock('expo-task-manager', () => ({ defineTask: () => undefined }));
jest.mock('react-native/Libraries/vendor/emitter/EventEmitter', () => class {});

const DISMISSED = 0;
const PRESSED = 1;
const BUTTON = 2;

const news: string[] = [];
const behind = (event: Told) =>
  jest.requireMock('react-native').AppRegistry.tasks['app.notifee.notification-event']()(event);

async function show(id: string): Promise<Shown> {
  await localNotifications.show({
    id,
    title: 'Fish & <Chips>',
    data: { offer: 7 },
    actions: [{ id: 'go', title: 'Go' }],
  });
  const [shown] = mockShown.splice(0);
  if (!shown) throw new Error('Nothing was shown');
  return shown;
}

it('tells of a press once, whichever ways it comes', async () => {
  localNotifications.onBackgroundEvent(async ({ type, notification }: NotificationEvent) => {
    news.push(`${type} behind: ${notification.title} ${notification.actionId}`);
  });

  // The press has started the process: its screens ask for it when they are there.
  const first = await show('one');
  expect(first.title).toBe('Fish &amp; &lt;Chips>');
  const press = { notification: first, pressAction: { id: 'default' } };
  await behind({ type: PRESSED, detail: press });
  mockLibrary.startedBy = press;
  expect(await localNotifications.takeUnheardPress()).toMatchObject({ title: 'Fish & <Chips>', data: { offer: 7 } });
  expect(await localNotifications.takeUnheardPress()).toBeNull();

  localNotifications.watchPressed(({ title, actionId }) => news.push(`pressed: ${title} ${actionId}`));
  await behind({ type: PRESSED, detail: press });
  expect(news).toEqual([]);

  const second = await show('one');
  const button = { notification: second, pressAction: { id: 'go' } };
  mockLibrary.inFront({ type: BUTTON, detail: button });
  await behind({ type: BUTTON, detail: button });
  await behind({ type: DISMISSED, detail: { notification: second } });
  expect(news).toEqual(['pressed: Fish & <Chips> go', 'dismissed behind: Fish & <Chips> undefined']);
});

it.each([
  { title: 'Without a body' },
  { body: 'Without a title' },
  { title: 'With an empty body', body: '' },
  { title: 'With a picture', imageUrl: 'https://brand/picture.jpg' },
  { title: 'In its own manner', body: 'Loud', sound: 'wifion.m4a', importance: 'high', vibration: [0, 200, 100] },
] as const)('is taken by the library: $title $body', async (texts) => {
  await localNotifications.createChannel({ id: 'notify', name: 'News', sound: 'wifion.m4a' });
  await localNotifications.show({ id: 'reminder', ...texts });
  const [shown] = mockShown.splice(0);
  expect(mockChannels).toHaveProperty([String(shown?.android.channelId)]);
});

it.each(['{', 'null', '7'])('survives a press of another app’s making: %s', async (own) => {
  mockLibrary.startedBy = { notification: { id: `other ${own}`, title: 'Press me', data: { own }, android: {} } };
  expect(await localNotifications.takeUnheardPress()).toMatchObject({ id: `other ${own}`, title: 'Press me' });
});
