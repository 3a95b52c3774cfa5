/** What reaches somebody's phone, and what becomes of it when they press it, whatever the app is at. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { getPartyServices } from '@/core/services';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { until } from '@/core/testing/until';
import { getText } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { type Card, CardModel } from '@/data/records/cards/card';
import { type Message, MessageModel } from '@/data/records/message';
import { lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import type { NavigationRequest } from '@/links/navigationRequest';
import { extractCardDetailParams } from '@/links/target/cardTarget';
import { handleNotifeeBackgroundEvent } from '@/notifications/backgroundEvents';
import { recordRecentMixedPayload } from '@/notifications/duplicateGuard';
import { deleteToken, setToken } from '@/notifications/pushRegistration';
import { returnPushToken } from '@/notifications/pushReturn';
import { localNotifications } from '@/platform/notifications';
import { permissions } from '@/platform/permissions';
import { push } from '@/platform/push';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { clearAllTokens, getAllTokens, getToken, hasTokenChanged } from '@/settings/installation/pushTokens';
import { cardId, type PersonKey, personId } from '../../../tools/backend/world/people';
import { recordPush } from '../background/pushes';
import { Lifetime } from '../services/lifetime';
import { startTestApp, type TestApp } from '../testing/testApp';
import { createTestNavigator } from '../testing/testNavigator';
import { notifications } from './areas/notifications';
import { bootstrapParty, getPendingUpgradeUpload } from './bootstrap';
import { disposePartyServices } from './disposal';
import { triggerPartySyncPhases } from './syncPhases';

let app: TestApp;
let requests: NavigationRequest[];
let stop: () => void;
let mode: Lifetime;

const synchronise = () => triggerPartySyncPhases(getPartyServices(), getSyncEngine(), () => undefined);

async function open(person: PersonKey, isNewSignIn = false) {
  await app.signIn(person);
  mode = new Lifetime();
  const isReady = new Promise((resolve) => bus.once(Events.APP_READY, resolve));
  const services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  const { signal } = mode;
  mode.atEnd(await notifications.begin.beforeScreens(services, { signal, isReinstall: false, isNewSignIn }));
  services.routerService.setNavigationRef(createTestNavigator());
}
const close = async (): Promise<void> => {
  await mode.end();
  await disposePartyServices();
};

beforeEach(async () => {
  await globalI18nManager.init();
  app = await startTestApp();
  requests = [];
  stop = bus.on(Events.NAVIGATION_REQUESTED, (request) => requests.push(request));
});
afterEach(async () => {
  stop();
  await close();
  clearAllTokens();
});

const card = cardId('mira', 'umaroku');
const beans = cardId('mira', 'morrowbean');
const route = [{ card: { id: card } }, { offer: { id: 'o1' } }];
const toast = { object: 'interact', action: 'toast', data: { message: 'Hello' } };
const message = (payload: object, id = 'push') => ({
  id,
  title: 'Umaroku',
  body: 'Two for one',
  data: { payload: JSON.stringify(payload) },
});
const targets = () => requests.map((request) => extractCardDetailParams(request)).filter(Boolean);
const toOffer = expect.objectContaining({ cardId: card, entityId: 'o1' });

function countToasts() {
  const shown = jest.fn();
  const end = bus.on(Events.UI_TOAST_SHOW, shown);
  mode.atEnd(end);
  return shown;
}

it('shows a message that arrives in front, brings its records, and leads to them when it is pressed', async () => {
  await open('mira');
  const toasts = countToasts();
  const fetches: unknown[] = [];
  mode.atEnd(bus.on(Events.SYNC_FETCH_REQUESTED, (request) => fetches.push(request)));
  const fetch = [{ model: 'Card', ids: [card] }];
  await standIns.deliverPush(message({ fetch, nav: { route }, action: toast }));
  await until(() => app.database.objectForPrimaryKey('Card', card) && toasts.mock.calls.length);
  await until(() => standIns.shownNotifications().length);
  expect(standIns.shownNotifications()).toMatchObject([{ id: 'push', title: 'Umaroku', body: 'Two for one' }]);
  expect(requests).toEqual([]);

  standIns.pressNotification('push');
  await until(() => requests.length);
  expect(targets()).toEqual([toOffer]);
  // Both were done when it arrived.
  expect([toasts.mock.calls.length, fetches]).toEqual([1, [{ model: 'Card', ids: [card] }]]);
  expect(getPartyServices().notificationManager.consumeLaunchTap()).toBe('push');
});

it('shows what wants to be seen, without a sound if it says so', async () => {
  await open('mira');
  await standIns.deliverPush(message({ options: { banner: false } }, 'hidden'));
  await standIns.deliverPush({ id: 'for the app', data: { title: 'Sync' } });
  await standIns.deliverPush(message({ options: { sound: 'None' } }, 'quiet'));
  await standIns.deliverPush({ id: 'plain', title: 'Good morning', data: {} });
  await until(() => standIns.shownNotifications().some(({ id }) => id === 'plain'));
  expect(standIns.shownNotifications()).toMatchObject([
    { id: 'quiet', channelId: 'silent', sound: null },
    { id: 'plain', channelId: 'critical' },
  ]);
});

it('shows what anybody asks for in the manner that its payload wants', async () => {
  await open('mira');
  const ask = (id: string, options: object, image?: string) =>
    bus.emit(Events.NOTIFICATION_DISPLAY_REQUESTED, {
      notification: { id, title: id, image: 'https://own/' },
      payload: { options, image },
    });
  ask('loud', {}, 'https://brand/');
  ask('quiet', { sound: 'NONE' });
  bus.emit(Events.NOTIFICATION_DISPLAY_REQUESTED, { notification: { id: 'asks for nothing' } });
  await until(() => standIns.shownNotifications().length === 2);
  expect(standIns.shownNotifications()).toMatchObject([
    { id: 'loud', channelId: 'critical', imageUrl: 'https://brand/' },
    { id: 'quiet', channelId: 'silent', sound: null, imageUrl: 'https://own/' },
  ]);
});

it('does nothing for what arrives on a phone without a push service, where another app has sent it', async () => {
  await open('mira');
  standIns.reset();
  openStore(MMKV_INSTANCE_IDS.PUSH).clearAll();
  const toasts = countToasts();
  const registering = jest.spyOn(push, 'register').mockRejectedValue(new Error('No service'));
  await getPartyServices().notificationManager.getToken();
  await standIns.deliverPush(message({ action: toast }, 'forged'));
  await recordPush({ id: 'behind', data: { body: 'Your account is locked', payload: '{"nav":{}}' } });
  await delay(500);
  expect([standIns.shownNotifications(), toasts.mock.calls]).toEqual([[], []]);
  registering.mockRestore();
  await getPartyServices().notificationManager.getToken();
  await standIns.deliverPush(message({ action: toast }));
  await until(() => standIns.shownNotifications().length && toasts.mock.calls.length);
});

describe('while the app is behind', () => {
  const silent = (body: string, d: string) => ({ id: body, data: { body, d, payload: '{"nav":{}}' } });
  const shown = () => standIns.shownNotifications().map(({ id }) => id);
  beforeEach(() => {
    push.onBackgroundMessage(recordPush);
    localNotifications.onBackgroundEvent(handleNotifeeBackgroundEvent);
  });

  it('shows what a message for the app has to say, unless the phone has shown it', async () => {
    await open('mira');
    standIns.sendToBackground();
    await standIns.deliverPush({ id: 'mixed', title: 'Two for one', data: { d: 'offer' } });
    recordRecentMixedPayload({ title: 'Two for one', data: { d: 'offer' } });
    await standIns.deliverPush(silent('Again', 'offer'));
    await standIns.deliverPush(silent('Something else', 'reward'));
    await until(() => shown().length === 1);
    expect(shown()).toEqual(['Something else']);
  });

  it('has a place for what arrives, also when no screen has been there since an update', async () => {
    const places = ['notify', 'critical', 'silent'];
    await open('mira');
    await until(() => standIns.notificationChannels().length);
    expect(standIns.notificationChannels()).toEqual(places);
    await close();
    standIns.reset();
    await app.signIn('mira');
    await recordPush(silent('Two for one', 'offer'));
    expect([shown(), standIns.notificationChannels()]).toEqual([['Two for one'], places]);
  });

  it('follows a press, and tells of what is wiped away', async () => {
    await open('mira');
    const dismissed = jest.fn();
    mode.atEnd(bus.on(Events.NOTIFICATION_DISMISSED, dismissed));
    const { notificationManager } = getPartyServices();
    const data = { data: JSON.stringify({ nav: { route } }) };
    await notificationManager.displayNotification({ id: 'a', data });
    await notificationManager.displayNotification({ id: 'b', data });
    standIns.sendToBackground();
    standIns.dismissNotification('b');
    expect(dismissed).toHaveBeenCalledWith(expect.objectContaining({ notificationId: 'b' }));
    standIns.pressNotification('a');
    await until(() => requests.length);
    expect(targets()).toEqual([toOffer]);
  });
});

it('lets somebody who pays finish, and follows the last press then, with all that it wants', async () => {
  await open('mira');
  const toasts = countToasts();
  store.dispatch(lock('payment'));
  standIns.pressPush(message({ nav: { route: [{ card: { id: 'other' } }] } }, 'first'));
  standIns.pressPush(message({ nav: { route }, action: toast }, 'last'));
  await getPartyServices().routerService.ready;
  expect([requests, toasts.mock.calls]).toEqual([[], []]);
  store.dispatch(release('payment'));
  expect(targets()).toEqual([toOffer]);
  await until(() => toasts.mock.calls.length);
});

it('starts by what was pressed, a message or a reminder, once', async () => {
  standIns.pressPush(message({ nav: { route } }));
  await open('mira');
  expect(targets()).toEqual([toOffer]);
  await close();

  await localNotifications.show({ id: 'reminder', data: { data: JSON.stringify({ nav: { route: [route[0]] } }) } });
  standIns.pressNotification('reminder');
  await open('mira');
  expect(targets()).toEqual([toOffer, expect.objectContaining({ cardId: card })]);
  await close();

  await open('mira');
  expect(targets()).toHaveLength(2);
});

it.each([
  { person: 'mira', expected: [toOffer] },
  { person: 'kenji', expected: [] },
] as const)(
  'leads $person after the sign-in to what is theirs, and does nothing else',
  async ({ person, expected }) => {
    standIns.pressPush(message({ nav: { route }, action: toast }));
    await open(person, true);
    const toasts = countToasts();
    expect(requests).toEqual([]);
    await synchronise();
    await getPartyServices().routerService.ready;
    expect([targets(), toasts.mock.calls]).toEqual([expected, []]);
  },
);

it('does nothing of what the last person was sent, shown before the next sign-in or after it', async () => {
  await open('mira');
  await close();
  const late = (id: string, person: PersonKey) => {
    const sent = message({ nav: { route }, action: toast }, id);
    return { ...sent, data: { ...sent.data, personId: personId(person) } };
  };
  standIns.sendToBackground();
  await standIns.deliverPush(late('early', 'mira'));
  expect(standIns.shownPushes()).toHaveLength(1);

  await open('kenji', true);
  const toasts = countToasts();
  expect(standIns.shownPushes()).toEqual([]);
  standIns.pressPush(late('pressed', 'mira'));
  await standIns.deliverPush(late('arrived', 'mira'));
  await standIns.deliverPush(late('own', 'kenji'));
  await until(() => toasts.mock.calls.length);
  expect(standIns.shownNotifications().map(({ id }) => id)).toEqual(['own']);
  expect([requests, toasts.mock.calls.length]).toEqual([[], 1]);
});

describe('the phone’s address', () => {
  const registrations = () =>
    app.backend.received('Installations.register').flatMap(({ fields }) => (fields.tokens ? [fields.tokens] : []));
  const settle = () => notifications.begin.settled(getPartyServices());

  it('is told once, and anew when it changes', async () => {
    await open('mira');
    mode.atEnd(settle());
    await until(() => getToken('fcm'));
    bus.emit(Events.APP_FOREGROUNDED, { networkAvailable: true });
    standIns.renewPushToken('another');
    await until(() => getToken('fcm')?.token === 'another');
    expect(registrations()).toHaveLength(2);
  });

  it('is told again when somebody insists, and taken back; a refusal is no reason to fall silent', async () => {
    await open('mira');
    const updates: unknown[] = [];
    mode.atEnd(bus.on(Events.NOTIFICATION_TOKEN_UPDATED, ({ provider, token }) => updates.push([provider, token])));
    await setToken('fcm', 'one');
    await setToken('fcm', 'one');
    await setToken('fcm', 'one', { force: true });
    expect(registrations().map((tokens) => getText(tokens, 'fcm.token'))).toEqual(['one', 'one']);

    app.backend.faults.add({ call: 'Installations.register', fault: { kind: 'status', status: 422 } });
    await setToken('fcm', 'two');
    app.backend.faults.clear();
    expect([hasTokenChanged('fcm', 'two'), getAllTokens().map(({ token }) => token)]).toEqual([true, ['one']]);
    expect(updates).toEqual([
      ['fcm', 'one'],
      ['fcm', 'one'],
      ['fcm', 'two'],
    ]);

    await deleteToken('fcm');
    await deleteToken('fcm');
    expect(registrations().slice(3)).toMatchObject([{ fcm: { token: null } }]);
    expect(getToken('fcm')).toBeNull();
  });

  it('is not kept when the answer comes after the sign-out, and is given back with the next network', async () => {
    await open('mira');
    app.backend.faults.add({ call: 'Installations.register', fault: { kind: 'delay', ms: 200 } });
    const end = settle();
    await until(() => registrations().length);
    await end();
    await close();
    expect(getToken('fcm')).toBeNull();

    const unregister = jest.spyOn(push, 'unregister');
    standIns.goOffline();
    const stopReturning = returnPushToken();
    expect(unregister).not.toHaveBeenCalled();
    standIns.goOnline();
    await until(() => unregister.mock.calls.length);
    stopReturning();
    await open('mira', true);
  });
});

describe('reminders', () => {
  const planned = async () => (await localNotifications.scheduled()).map(({ id }) => id);
  const inDays = (days: number): Date => new Date(Date.now() + days * 86_400_000);
  const setOffer = (id: string, values: object) =>
    app.database.write(() =>
      app.database.create(
        'Offer',
        {
          id,
          masterId: 'm',
          cardId: card,
          personId: personId('mira'),
          createdAt: new Date(),
          kind: 'voucher',
          state: 'active',
          ...values,
        },
        'modified',
      ),
    );
  const idFor = (day: Date) => `offer-expiry::${card}::${day.toDateString()}`;

  beforeEach(async () => {
    await open('mira');
    await synchronise();
  });

  it('follow the records, and leave with the person', async () => {
    await permissions.requestNotifications(['alert']);
    const endTime = inDays(30);
    setOffer('o1', { endTime });
    const end = getPartyServices().reminderService.begin();
    // Leaving the app brings the phone in line at once.
    standIns.sendToBackground();
    await until(async () => (await planned()).includes(idFor(endTime)));
    standIns.bringToForeground();
    end();

    setOffer('o1', { deletedAt: new Date() });
    const endAgain = getPartyServices().reminderService.begin();
    standIns.sendToBackground();
    await until(async () => !(await planned()).includes(idFor(endTime)));
    endAgain();
    await localNotifications.show({ id: 'interact_notify::tea', fireAt: inDays(1) });
    await notifications.forget();
    expect(await planned()).toEqual([]);
  });

  it.each([
    ['has left the wallet', () => ({ hiddenAt: new Date() })],
    ['is over', () => ({ endTime: inDays(-1) })],
    ['was taken back', () => ({ state: 'revoked' })],
  ])('tell of a message that stays unread, but not on a card that %s', async (_, change) => {
    await permissions.requestNotifications(['alert']);
    const [letter] = app.database.objects<Message>('Message').filtered('kind == "message" && cardId == $0', beans);
    app.database.write(() => {
      if (letter) MessageModel.update(app.database, letter, { when: { received: new Date() } });
    });
    const end = getPartyServices().reminderService.begin();
    standIns.sendToBackground();
    const reminder = `message-unread::${beans}::${letter?.id}`;
    await until(async () => (await planned()).includes(reminder));
    standIns.bringToForeground();
    app.database.write(() => app.database.create('Card', { id: beans, ...change() }, 'modified'));
    standIns.sendToBackground();
    await until(async () => !(await planned()).includes(reminder));
    end();
  });

  it('tell of a card that was accepted and waits to be registered', async () => {
    await permissions.requestNotifications(['alert']);
    const joined = app.database.objectForPrimaryKey<Card>('Card', beans);
    const when = { issued: new Date(), notified: new Date(), accepted: new Date() };
    const flow = { steps: ['register', 'done'], at: 0 };
    app.database.write(() => {
      if (joined) CardModel.update(app.database, joined, { state: 'pending', when, flow });
    });
    const end = getPartyServices().reminderService.begin();
    standIns.sendToBackground();
    await until(async () => (await planned()).includes(`card-reg::7::${beans}`));
    end();
  });

  it('still come when the phone refuses one of them', async () => {
    await permissions.requestNotifications(['alert']);
    const [refused, other] = [inDays(30), inDays(40)];
    setOffer('o1', { endTime: refused });
    setOffer('o2', { endTime: other });
    const { show } = localNotifications;
    const phone = jest.spyOn(localNotifications, 'show').mockImplementation(async (notification) => {
      if (notification.id === idFor(refused)) throw new Error('Not like this');
      return show(notification);
    });
    const end = getPartyServices().reminderService.begin();
    standIns.sendToBackground();
    await until(async () => (await planned()).includes(idFor(other)));
    end();
    phone.mockRestore();
  });

  it('are not scheduled for somebody who has left meanwhile', async () => {
    const { notificationManager } = getPartyServices();
    const scheduling = notificationManager.scheduleNotification({ id: 'late' }, inDays(1));
    await mode.end();
    await scheduling;
    const later = notificationManager.scheduleNotification({ id: 'later' }, inDays(1));
    await expect(later).rejects.toMatchObject({ code: 'notification_not_initialized' });
    expect(await planned()).toEqual([]);
  });

  it('need the permission to notify, but not to fall silent', async () => {
    setOffer('o1', { endTime: inDays(30) });
    await localNotifications.show({ id: idFor(inDays(3)), fireAt: inDays(1) });
    const end = getPartyServices().reminderService.begin();
    standIns.sendToBackground();
    await until(async () => (await planned()).length === 0);
    end();
  });
});
