import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { BASE_SETTINGS, getAppConfig } from '@/core/settings/baseSettings';
import { SettingsModel } from '@/data/records/device/settings';
import { type UserSettings, UserSettingsModel } from '@/data/records/person/userSettings';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { createUserSettingsRepositoryService } from '../user/userSettingsRepository';
import { applyAppLimit, getAppIdsForCountry, getAppListConfig } from './appList';
import { mergeSettings } from './sections';
import { createSettingsService, type SettingsService } from './settingsService';

const [A, B, C] = ['https://a.orvik.example', 'https://b.orvik.example', 'http://localhost:1'];

let database: Database;
let bus: OrvikEventEmitter;
let settings: SettingsService;

beforeEach(async () => {
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  settings = createSettingsService(bus);
});

/** A settings record as synchronisation stores it. */
function receive(kind: string, data: unknown, others: object = {}): void {
  database.write(() => SettingsModel.create(database, { kind, data, ...others }));
}

const announced = (event: string): unknown[] => {
  const events: unknown[] = [];
  bus.on(event, (data: unknown) => events.push(data));
  return events;
};

describe('sections', () => {
  it('has the app settings complete as soon as they were asked for', () => {
    receive('App', { location: { walkingDistance: 900 }, webview: { zoom: false } });
    void settings.ensureApp();
    expect(settings.getApp('location')).toEqual({ ...BASE_SETTINGS.App.location, walkingDistance: 900 });
    expect(settings.getApp('webview')).toEqual({ zoom: false });
    expect(BASE_SETTINGS.App.location.walkingDistance).toBe(400);
  });

  it('lays records over the base: merged for the APIs, member by member for the others', async () => {
    const categories = [{ key: 'food' }];
    receive('Discover', { categories });
    receive('Payments', { intentTemplates: { wallet: {} } });
    receive('APIs', { Cards: { orderPay: { timeout: 1 } } });
    await settings.init();
    expect(settings.getDiscover()).toEqual({ ...BASE_SETTINGS.Discover, categories });
    expect(settings.getPayments()).toEqual({ ...BASE_SETTINGS.Payments, intentTemplates: { wallet: {} } });
    expect(settings.getAPIs('Cards')).toMatchObject({ orderPay: { ...BASE_SETTINGS.APIs.Cards.orderPay, timeout: 1 } });
  });

  it('merges deeply, replaces lists, keeps null and skips what has no value', () => {
    const base = { a: { x: 1, y: [1] } };
    expect(mergeSettings(base, { a: { y: [2], z: null }, b: undefined })).toStrictEqual({
      a: { x: 1, y: [2], z: null },
    });
    expect(base).toEqual({ a: { x: 1, y: [1] } });
  });

  it.each(['[1, 2]', 'no JSON', null])('takes the base settings for the stored text %s', (_data) => {
    database.write(() => database.create('Settings', { kind: 'App', _data, createdAt: new Date() }));
    expect(settings.loadApp()).toEqual(getAppConfig());
  });

  it('takes the base settings while no database is open', async () => {
    database.close();
    await settings.initCritical();
    expect(settings.getAPIs()).toEqual(BASE_SETTINGS.APIs);
    expect(settings.loadUser()).toMatchObject({ bioAuth: true });
  });

  it('follows the record that is in force, not the withdrawn one before it', () => {
    receive('App', { support: { email: 'old' } }, { id: '1', deletedAt: new Date() });
    receive('App', { support: { email: 'new' } }, { id: '2' });
    expect(settings.loadApp().support).toEqual({ email: 'new' });
  });

  it('reloads what synchronisation brings, and nothing once it is disposed', async () => {
    await settings.init();
    receive('Payments', { config: {} });
    receive('Discover', { enableCustom: false });
    bus.emit(Events.SETTINGS_SYNC_COMPLETED, { kinds: ['Payments'], count: 1 });
    expect(settings.getPayments('config')).toEqual({});
    expect(settings.getDiscover('enableCustom')).toBe(true);
    settings.dispose();
    bus.emit(Events.SETTINGS_SYNC_COMPLETED, { kinds: ['Discover'], count: 1 });
    expect(settings.getDiscover('enableCustom')).toBe(true);
  });
});

describe('preferences', () => {
  const store = (data: object) => database.write(() => UserSettingsModel.create(database, { ...data, _delta: [] }));

  it('reads those of the record, reminders as objects', () => {
    const reminders = { card: { days: 3 }, offer: { days: 2 } };
    store({ reminders, card: { view: 'small' }, tax: { id: 't' } });
    expect(settings.loadUser()).toEqual({ bioAuth: true, reminders, card: { view: 'small', displayName: null } });
  });

  it('has defaults for a person without a record, which their first choice makes', async () => {
    expect(await settings.ensureUser()).toMatchObject({ card: { view: 'big' }, reminders: { card: { days: 14 } } });
    settings.setUser({ scan: false });
    expect([settings.getUser('scan'), database.objects('UserSettings')]).toMatchObject([false, [{ scan: false }]]);
  });

  it('stores the members that the record has, and has them uploaded', () => {
    const { id } = store({ scan: true, bioAuth: false, card: { view: 'small' }, reminders: { offer: { days: 2 } } });
    const requested = announced(Events.SYNC_MODEL_REQUESTED);
    const card = { sort: ['c'] };
    settings.setUser({ id: 'x', scan: false, customSort: ['c'], card, reminders: { card: { days: 5 } } });
    const record = database.objects<UserSettings>('UserSettings')[0];
    const _delta = expect.arrayContaining(['scan', 'reminders']);
    expect(record?.toJSON()).toMatchObject({ id, scan: false, bioAuth: false, card: { view: 'small' }, _delta });
    expect(settings.getUser()).toMatchObject({
      reminders: { card: { days: 5 }, offer: { days: 2 } },
      customSort: ['c'],
    });
    expect(requested).toEqual([{ models: 'UserSettings' }]);
  });

  it('answers what is stored now, whoever has changed it', async () => {
    const { id } = store({ scan: true, card: { view: 'small' } });
    settings.setUser({ scan: false });
    await createUserSettingsRepositoryService(bus).update(id, { scan: true, card: { view: 'big' } });
    expect(settings.getUser()).toMatchObject({ scan: true, card: { view: 'big' } });
  });

  it('keeps each card once in the order of the cards', () => {
    const sorted = announced(Events.SETTINGS_CUSTOM_SORT_UPDATED);
    settings.setUser({ card: { sort: ['c1', 'c2', 'c1', 'c3', 'c2'] } });
    settings.setUser({ card: { sort: ['c3'] } });
    expect(sorted).toMatchObject([
      { sortOrder: ['c1', 'c2', 'c3'], duplicatesRemoved: ['c1', 'c2'], previousSortOrder: [] },
      { sortOrder: ['c3'], duplicatesRemoved: [], previousSortOrder: ['c1', 'c2', 'c3'], changedKeys: ['card.sort'] },
    ]);
    expect(settings.getUser('card')).toMatchObject({ sort: ['c3'] });
  });

  it.each([
    { patch: { reminders: { offer: { days: 9 } } }, reminderType: 'offer', intervalDays: 9 },
    { patch: { reminders: { card: {}, offer: { days: 9 } } }, reminderType: 'card', intervalDays: 9 },
    { patch: { cardRemindDays: 4, reminders: { offer: {} } }, reminderType: 'card', intervalDays: 4 },
    { patch: { offerRemindDays: 2 }, reminderType: 'offer', intervalDays: 2 },
    { patch: { reminders: {} }, reminderType: 'card', intervalDays: 14 },
  ])('announces a $reminderType reminder every $intervalDays days for $patch', ({ patch, ...expected }) => {
    const reminders = announced(Events.SETTINGS_REMINDER_SCHEDULED);
    settings.setUser(patch);
    expect(reminders).toMatchObject([{ ...expected, changedKeys: Object.keys(patch) }]);
  });

  it('lets the person override a member of the app settings', () => {
    settings.loadApp();
    settings.setUser({ settings: { app: { preference: { scan: false }, support: 'x' } } });
    expect(settings.getAppSettings('preference')).toEqual({ scan: false });
    expect(settings.getAppSettings('support')).toEqual(BASE_SETTINGS.App.support);
  });
});

it('keeps the developer switches for the next start', async () => {
  await settings.ensureDeveloper();
  await settings.setDeveloper({ dnd: true });
  const next = createSettingsService(bus);
  expect(await next.loadDeveloper()).toEqual({ ...settings.getDeveloper(), dnd: true, developer: false });
});

it.each<[string, object]>([
  ['a host', { host: { orvik: 'https://thief.test', crmFallbacks: ['https://orvik.example@thief.test'] } }],
  ['a host without encryption', { host: { staff: 'http://api.orvik.example' } }],
  ['a socket', { websocket: { sales: 'wss://thief.test/sales' } }],
  ['the address of a call', { Persons: { update: { uri: 'https://thief.test/{id}' } } }],
])("takes no other's %s from what is stored, also after a restart", (_what, stored) => {
  receive('APIs', stored);
  settings.loadAPIs();
  expect(JSON.stringify(settings.getAPIs())).not.toMatch(/thief|http:\/\/api/);
  expect(settings.getAPIs('Persons')).toEqual(BASE_SETTINGS.APIs.Persons);
  expect(settings.getAPIs('websocket')).toEqual(BASE_SETTINGS.APIs.websocket);
});

describe('hosts', () => {
  const serve = (host: object) => {
    receive('APIs', { host });
    settings.loadAPIs();
  };

  it('moves on one host a failure, stays on the last and returns when it is put back', () => {
    serve({ orvik: A, orvikFallbacks: [B, C] });
    expect(settings.failoverApiHost('orvik', 0)).toBe(true);
    // A second request had failed on the same host.
    expect(settings.failoverApiHost('orvik', 0)).toBe(true);
    expect(settings.getActiveApiHost('orvik')).toEqual({ host: B, index: 1 });
    expect(settings.failoverApiHost('orvik', 1)).toBe(true);
    expect(settings.failoverApiHost('orvik', 2)).toBe(false);
    expect(settings.getActiveApiHost('orvik')).toEqual({ host: C, index: 2 });
    expect(settings.getActiveApiHost('crm').index).toBe(0);
    settings.resetApiHosts();
    expect(settings.getActiveApiHost('orvik')).toEqual({ host: A, index: 0 });
  });

  it('begins anew with the hosts that synchronisation brings', () => {
    serve({ orvik: A, orvikFallbacks: [B] });
    settings.failoverApiHost('orvik', 0);
    bus.emit(Events.SETTINGS_SYNC_COMPLETED, { kinds: ['APIs'], count: 1 });
    expect(settings.getActiveApiHost('orvik').host).toBe(A);
  });

  const { orvik } = BASE_SETTINGS.APIs.host;
  it.each([
    { why: 'a single host', host: { orvik: A }, pool: [A] },
    { why: 'useless fallbacks', host: { orvik: A, orvikFallbacks: ['ftp://x', '', 7, B] }, pool: [A, B] },
    { why: 'an empty primary', host: { orvik: '', orvikFallbacks: [B] }, pool: [orvik, B] },
    { why: 'no valid host', host: { orvik: 'nowhere' }, pool: [orvik] },
    {
      why: "another's host",
      host: { orvik: 'https://orvik.example.thief.test', orvikFallbacks: [B] },
      pool: [orvik, B],
    },
    { why: 'no hosts for the group', host: { crm: A }, pool: [orvik] },
    { why: 'no hosts at all', host: null, pool: [orvik] },
  ])('has the hosts $pool for $why', ({ host, pool }) => {
    receive('APIs', { host });
    settings.loadAPIs();
    expect(settings.hostPool('orvik')).toEqual(pool);
    expect(settings.failoverApiHost('orvik', 0)).toBe(pool.length > 1);
  });
});

describe('other apps to look for', () => {
  it("lists the country's own first, each once", () => {
    const config = { SG: ['a', 'b'], '*': ['b', 'c'] };
    expect(getAppIdsForCountry(config, 'SG')).toEqual(['a', 'b', 'c']);
    expect(getAppIdsForCountry(config, 'MY')).toEqual(['b', 'c']);
    expect(applyAppLimit(Array.from({ length: 40 }, String))).toHaveLength(30);
  });

  it('takes the lists of the running mode', () => {
    setPartyServices({ settingsService: settings } as PartyServices);
    expect(getAppListConfig()).toEqual({ '*': [] });
    receive('App', { apps: { SG: ['grab'] } });
    settings.loadApp();
    expect(getAppListConfig()).toEqual({ SG: ['grab'], '*': [] });
    clearPartyServices();
  });
});
