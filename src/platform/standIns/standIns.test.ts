import { addressOf } from '@/platform/address';
import { backgroundFetch } from '@/platform/backgroundFetch';
import { geolocation } from '@/platform/geolocation';
import { links } from '@/platform/links';
import { localNotifications } from '@/platform/notifications';
import { permissions } from '@/platform/permissions';
import { push } from '@/platform/push';
import { openSocket } from '@/platform/sockets';
import { standIns } from '@/platform/standIns';

afterEach(() => standIns.reset());

it.each([
  { answer: undefined, expected: 'granted' },
  { answer: 'denied', expected: 'denied' },
  { answer: 'blocked', expected: 'blocked' },
] as const)('asks for a permission once the person decides: $expected', async ({ answer, expected }) => {
  if (answer) standIns.answerPermission('contacts', answer);
  expect(await permissions.check('contacts')).toBe('denied');
  expect(await permissions.request('contacts')).toBe(expected);
  expect(await permissions.check('contacts')).toBe(expected);
  standIns.answerPermission('contacts', 'granted');
  expect(await permissions.request('contacts')).toBe(expected === 'blocked' ? 'blocked' : 'granted');
});

it('brings a push to the listeners in front and to the background handler behind', async () => {
  const heard: string[] = [];
  push.onBackgroundMessage(async ({ id }) => void heard.push(`behind ${id}`));
  const stop = push.watch(({ id }) => heard.push(`in front ${id}`));
  await standIns.deliverPush({ id: '1', data: {} });
  standIns.sendToBackground();
  await standIns.deliverPush({ id: '2', data: {} });
  stop();
  standIns.bringToForeground();
  await standIns.deliverPush({ id: '3', data: {} });
  expect(heard).toEqual(['in front 1', 'behind 2']);
});

it('starts the app with the link that came while nobody listened, and tells later ones', async () => {
  standIns.openLink('orvik://card/open?id=1');
  const heard: string[] = [];
  const stop = links.watch((url) => heard.push(url));
  standIns.openLink('orvik://card/open?id=2');
  stop();
  expect(await links.initialUrl()).toBe('orvik://card/open?id=1');
  expect(heard).toEqual(['orvik://card/open?id=2']);
});

it('starts the app with what is tapped while it is closed, whoever listened before', async () => {
  const heard = jest.fn();
  const stops = [links.watch(heard), localNotifications.watchPressed(heard), push.watchOpened(heard)];
  await localNotifications.show({ id: 'shown' });
  standIns.closeApp();
  standIns.openLink('orvik://card/open?id=1');
  standIns.pressPush({ id: 'push', data: {} });
  standIns.pressNotification('shown');
  for (const stop of stops) stop();
  expect(heard).not.toHaveBeenCalled();
  expect([
    await links.initialUrl(),
    await push.takeUnheardPress(),
    await localNotifications.takeUnheardPress(),
  ]).toMatchObject(['orvik://card/open?id=1', { id: 'push' }, { id: 'shown' }]);
  expect([await push.takeUnheardPress(), await localNotifications.takeUnheardPress()]).toEqual([null, null]);
});

it('wakes the headless task until the app has configured its own, and waits for the finish', async () => {
  const heard: string[] = [];
  const finish = (who: string, taskId: string) => {
    heard.push(who);
    backgroundFetch.finish(taskId);
  };
  backgroundFetch.registerHeadlessTask(async ({ taskId }) => finish('headless', taskId));
  await standIns.wakeBackgroundFetch();

  const options = { minimumFetchInterval: 15, stopOnTerminate: false, startOnBoot: true, enableHeadless: true };
  await backgroundFetch.configure(
    options,
    () => heard.push('event'),
    (taskId) => finish('timeout', taskId),
  );
  const run = standIns.wakeBackgroundFetch();
  standIns.expireBackgroundFetch();
  await run;
  expect(heard).toEqual(['headless', 'event', 'timeout']);
});

it('shows a notification at its time, unless it was cancelled, and reports the press', async () => {
  jest.useFakeTimers({ now: 0 });
  try {
    const pressed = jest.fn();
    const stop = localNotifications.watchPressed(pressed);
    // Further away than one timer reaches.
    const fireAt = new Date(40 * 24 * 3600_000);
    await localNotifications.show({ id: 'kept', fireAt });
    await localNotifications.show({ id: 'cancelled', fireAt });
    await localNotifications.cancel('cancelled');
    jest.advanceTimersByTime(fireAt.getTime() - 1);
    expect(standIns.shownNotifications()).toEqual([]);
    jest.advanceTimersByTime(1);
    expect(standIns.shownNotifications()).toMatchObject([{ id: 'kept' }]);
    standIns.pressNotification('kept');
    stop();
    expect(pressed.mock.calls).toMatchObject([[{ id: 'kept' }]]);
  } finally {
    jest.useRealTimers();
  }
});

it('follows the given position until the watch ends', async () => {
  const options = { enableHighAccuracy: true, distanceFilter: 0 };
  const first = await new Promise((resolve) => geolocation.watch(options, resolve, resolve));
  expect(first).toMatchObject({ code: 2 });

  const latitudes: number[] = [];
  const end = geolocation.watch(options, ({ latitude }) => latitudes.push(latitude), unexpected);
  standIns.setPosition({ latitude: 1.29, longitude: 103.85 });
  end();
  standIns.setPosition({ latitude: 52.5, longitude: 13.4 });
  expect(latitudes).toEqual([1.29]);
});

it('lets a test hold the far end of a socket', async () => {
  const heard: string[] = [];
  const socket = openSocket(addressOf('wss://peer'));
  await new Promise<void>((open) => socket.listen({ open, error: unexpected }));
  socket.listen({ message: (data) => heard.push(data), close: (code, reason) => heard.push(`${code} ${reason}`) });
  socket.send('hello');
  const [peer] = standIns.socketPeers;
  expect(peer?.sent).toEqual(['hello']);
  peer?.say('welcome');
  peer?.hangUp(4401, 'Unauthorized');
  expect(heard).toEqual(['welcome', '4401 Unauthorized']);
  expect(socket.readyState).toBe(3);
});

function unexpected(reason: unknown): void {
  throw new Error(`Unexpected: ${JSON.stringify(reason)}`);
}
