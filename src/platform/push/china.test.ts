import { NativeModules } from 'react-native';
import { push } from './index';

type Hear = (given: Record<string, unknown>) => void;
const mockHeard: Record<string, Hear> = {};
const mockDone: string[] = [];
let mockToken = '';

jest.mock('react-native', () => ({ NativeModules: { JPushModule: {} }, AppState: {} }));
jest.mock('../keyValue', () => jest.requireActual('../keyValue/index.web'));
jest.mock('expo-notifications', () => ({ setNotificationHandler: () => undefined }));
jest.mock('expo-task-manager', () => ({ defineTask: () => undefined }));
jest.mock('jcore-react-native', () => ({
  __esModule: true,
  default: { setAuth: (allowed: boolean) => mockDone.push(`auth ${allowed}`) },
}));
jest.mock('jpush-react-native', () => ({
  __esModule: true,
  default: {
    addNotificationListener: (hear: Hear) => {
      mockHeard.notification = hear;
    },
    addConnectEventListener: (hear: Hear) => {
      mockHeard.connection = hear;
    },
    init: () => {
      mockDone.push('init');
      // The press that has started the app is told at once.
      mockHeard.notification?.({ messageID: '1', title: 'Lunch', notificationEventType: 'notificationOpened' });
    },
    resumePush: () => undefined,
    getRegistrationID: (tell: Hear) => tell({ registerID: mockToken }),
  },
}));

it('gets messages by the other service in builds for China', async () => {
  expect(NativeModules.JPushModule).toBeDefined();
  const told: unknown[] = [];
  push.watchToken((token) => told.push(token));
  push.watch(({ id, isShown }) => told.push({ arrived: id, isShown }));
  push.watchOpened(({ id, data }) => told.push({ opened: id, data }));

  push.onBackgroundMessage(async () => undefined);
  expect(mockDone).toEqual(['auth false']);
  expect(await push.register()).toBe('');
  expect(mockDone).toEqual(['auth false', 'auth true', 'init']);
  mockToken = 'phone';
  mockHeard.connection?.({ connectEnable: true });
  mockHeard.notification?.({ messageID: '2', notificationEventType: 'notificationArrived' });
  mockHeard.notification?.({ messageID: '2', notificationEventType: 'notificationDismissed' });
  expect(await push.register()).toBe('phone');
  expect(told).toEqual([{ opened: '1', data: {} }, { arrived: '2', isShown: true }, 'phone']);
  expect(mockDone).toHaveLength(4);
});
