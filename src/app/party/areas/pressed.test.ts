/**
 * Any app on an Android phone can make a pressed notification, of the server's messages and of the app's own. What it holds
 * is somebody's word: over the real services and against the server nothing may change, and nothing of it may be stored.
 */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { getPartyServices } from '@/core/services';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { until } from '@/core/testing/until';
import { getText, getValue } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { localNotifications } from '@/platform/notifications';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { pusher } from '../../../../tools/backend/pushes';
import { masterId } from '../../../../tools/backend/world/cardMasters';
import { caseTemplateId } from '../../../../tools/backend/world/offerCases';
import { cardId, mobileOf, personId } from '../../../../tools/backend/world/people';
import { startTestApp, type TestApp } from '../../testing/testApp';
import { createTestNavigator, type Place } from '../../testing/testNavigator';
import { bootstrapParty, getPendingUpgradeUpload } from '../bootstrap';
import { disposePartyServices } from '../disposal';
import { triggerPartySyncPhases } from '../syncPhases';
import { routes } from './list';
import { notifications } from './notifications';

const ME = personId('lina');
const SHOP = cardId('lina', 'morrowbean');
const FILM = 'The Long Tide';
const transfer = (amount: number) => ({
  object: 'remote',
  action: 'api',
  data: {
    hostKey: 'orvik',
    method: 'POST',
    endpoint: `/cards/${SHOP}/transfers`,
    body: { amount, toMobile: mobileOf('kenji') },
  },
});
const TRANSFER = transfer(5);
const SETTINGS = { id: 'evil', _model: 'settings', kind: 'APIs', data: { host: { orvik: 'https://evil.test' } } };
const ORDER = { action: TRANSFER, sync: [SETTINGS], nav: { route: [{ card: { id: SHOP } }] } };

let app: TestApp;
let toasts: string[];
let dialogs: unknown[];
let opened: Place[];
const ends: Array<() => unknown> = [];

beforeEach(async () => {
  await globalI18nManager.init();
  app = await startTestApp();
  const storedValue = { balance: 30, currency: { code: 'SGD', symbol: 'S$', precision: 2 } };
  app.backend.records.put({ id: SHOP, _model: 'card', storedValue }, ME);
  await app.signIn('lina');
  const isReady = new Promise((resolve) => bus.once(Events.APP_READY, resolve));
  const services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  const { signal } = new AbortController();
  toasts = [];
  dialogs = [];
  opened = [];
  ends.push(
    await notifications.begin.beforeScreens(services, { signal, isReinstall: false, isNewSignIn: false }),
    bus.on(Events.UI_TOAST_SHOW, ({ message }) => toasts.push(String(message))),
    // Nobody agrees to anything.
    bus.on<string>(Events.UI_DIALOG_SHOW, (request) => {
      dialogs.push(getValue(request, 'title'));
      (request as { onResult?: (answer: object) => void }).onResult?.({ dismissed: true });
    }),
    () => openStore(MMKV_INSTANCE_IDS.PUSH).clearAll(),
  );
  services.routerService.setNavigationRef(createTestNavigator(opened), routes);
  await triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
});
afterEach(async () => {
  for (const end of ends.splice(0)) await end();
  await disposePartyServices();
});

const balance = () => getValue(app.backend.records.find('card', SHOP)?.row, 'storedValue.balance');
const isStored = () => app.database.objectForPrimaryKey('Settings', SETTINGS.id) !== null;
const data = (order: object) => ({ data: JSON.stringify(order) });
const showOwn = (id: string, order: object) =>
  getPartyServices().notificationManager.displayNotification({ id, data: data(order) });

it.each<[string, () => Promise<unknown> | unknown]>([
  ['a message', () => standIns.pressPush({ id: 'x', title: 'Orvik', data: { payload: JSON.stringify(ORDER) } })],
  [
    'a chain in a message',
    () => standIns.pressPush({ id: 'x', data: { d: JSON.stringify({ ...ORDER, action: { actions: [TRANSFER] } }) } }),
  ],
  [
    'one of the app’s own',
    async () => {
      await localNotifications.show({ id: 'x', data: data(ORDER) });
      standIns.pressNotification('x');
    },
  ],
  [
    'one with the seal of another',
    async () => {
      await showOwn('y', { nav: {} });
      const [shown] = await localNotifications.shown();
      await localNotifications.show({ id: 'x', data: { ...data(ORDER), seal: shown?.data?.seal } });
      standIns.pressNotification('x');
    },
  ],
  [
    'what has arrived on a phone without a push service, and was shown by the app',
    async () => {
      await standIns.deliverPush({ id: 'x', title: 'Orvik', body: 'x', data: { payload: JSON.stringify(ORDER) } });
      await until(() => standIns.shownNotifications().length);
      standIns.pressNotification('x');
    },
  ],
  [
    'one that names the code at a door',
    () => {
      const ticket = { masterIds: [caseTemplateId(FILM)], through: 'qrcode' };
      const command = { object: 'engage', action: 'checkin', data: { ticket, cardMasterIds: [masterId('cinevane')] } };
      app.backend.records.put({ id: 'door', _model: 'intent', command }, null);
      standIns.pressPush({ id: 'x', title: 'Cinevane', data: data({ action: { id: 'door' } }) });
    },
  ],
])('does nothing for a press on %s', async (_, press) => {
  await press();
  await delay(500);
  const [ticket] = app.backend.records.live('offer', ME).filter(({ name }) => name === FILM);
  expect([balance(), isStored(), ticket?.state]).toEqual([30, false, 'active']);
});

it('leads no further than a link', async () => {
  const nav = { route: ['EditName', { givenName: 'Eve' }], asker: {} };
  standIns.pressPush({ id: 'x', title: 'Orvik', data: { payload: JSON.stringify({ nav }) } });
  await until(() => opened.length);
  expect(opened).toMatchObject([{ name: 'NotAvailable' }]);
});

it('does what the server sends to the app, and what the app itself has shown', async () => {
  await getPartyServices().notificationManager.getToken();
  await standIns.deliverPush({ id: 'silent', data: { payload: JSON.stringify({ action: TRANSFER }) } });
  await until(() => balance() === 25);
  await showOwn('own', { action: transfer(3) });
  standIns.pressNotification('own');
  await until(() => balance() === 22);
});

it('asks the server for what a message carries whole, and has an id', async () => {
  for (const id of ['kept', 'again']) app.backend.records.put({ id, _model: 'intent', command: TRANSFER }, ME);
  const press = (action: object) =>
    standIns.pressPush({ id: getText(action, 'id'), title: 'x', data: data({ action }) });
  press({ ...transfer(20), id: 'kept' });
  await until(() => balance() === 25);
  app.backend.faults.add({
    call: 'Actions.get',
    times: 9,
    fault: { kind: 'status', status: 503, retryAfterSeconds: 0 },
  });
  press({ ...transfer(20), id: 'again' });
  await until(() => balance() === 20);
  app.backend.faults.clear();
  const mine = { object: 'engage', action: 'rateapp' };
  press({ ...mine, id: 'unknown' });
  await until(() => dialogs.length);
  press({ id: 'chain', actions: [mine, mine] });
  await until(() => dialogs.length > 1);
  expect(dialogs).toEqual(["Notifications can't do this", "Notifications can't do this"]);
});

it('does all that the server keeps for a message with a text, whose steps hand their answers on', async () => {
  const { records } = app.backend;
  records.put({ id: 'phone', _model: 'installation', personId: ME, tokens: { fcm: { token: 'phone' } } }, ME);
  const steps = [
    { ...TRANSFER, key: 'gift' },
    { object: 'interact', action: 'toast', data: { message: 'From {{gift.sync.0.id}}' } },
  ];
  const sent: string[] = [];
  const service = pusher(records, { deliver: (_, text) => sent.push(text) });
  service(ME, { title: 'Morrowbean', payload: { action: { actions: steps } } });
  expect(sent).toEqual([expect.not.stringContaining('transfers')]);
  standIns.pressPush(JSON.parse(sent.join()));
  await until(() => toasts.length);
  expect([balance(), toasts]).toEqual([25, [`From ${SHOP}`]]);
});
