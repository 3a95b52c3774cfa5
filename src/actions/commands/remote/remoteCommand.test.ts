import { AppError } from '@/core/errors/appError';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import { ActionModel } from '@/data/records/action';
import { ORVIK_ID } from '@/data/records/cards/cardMaster';
import { SettingsModel } from '@/data/records/device/settings';
import { OfferModel } from '@/data/records/offers/offer';
import { standIns } from '@/platform/standIns';
import { createSettingsService, type SettingsService } from '@/settings/service/settingsService';
import { type Asker, SCANNED_WORD } from '../../asker';
import { nestedActions, runCommand } from '../../testing/runCommand';
import { openWallet, PERSON_ID, type TestWallet } from '../../testing/wallet';
import type { ActionContext } from '../../types';
import { RemoteActionCommand } from './remoteCommand';

const host = { orvik: 'https://api.orvik.example/', crm: 'https://crm.orvik.example', orvikFallbacks: [] };
const keys = { Authorization: 'Bearer brand', 'x-access-token': 'socket' };

let wallet: TestWallet;
let settings: SettingsService;
const callRaw = jest.fn(async (..._given: unknown[]): Promise<unknown> => ({ fine: true }));
const connect = jest.fn(async (..._given: unknown[]) => 'socket-1');
const fetchIntent = jest.fn();

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  wallet = await openWallet();
  const data = { host, websocket: { sales: 'wss://live.orvik.example/sales' } };
  wallet.database.write(() => SettingsModel.create(wallet.database, { kind: 'APIs', data }));
  settings = createSettingsService(globalEventEmitter);
  await settings.init();
  wallet.addMaster('tea', { merchantId: 'teas' });
  wallet.addCard('card', 'tea', {
    storedValue: { balance: 50, currency: { code: 'SGD', symbol: 'S$', precision: 2 } },
  });
  for (const mock of [callRaw, connect, fetchIntent]) mock.mockClear();
});
afterEach(() => settings.dispose());

function run(action: string, data: PlainObject, context?: ActionContext) {
  const { services, database } = wallet;
  const getCredentials = async () => keys;
  const all = {
    ...services,
    settingsService: settings,
    remoteService: { callRaw, connect, send: jest.fn(), close: jest.fn(), clean: jest.fn() },
    cardService: { ...services.cardService, getCredentials, getCardCredentials: async () => ({}) },
    cardMasterService: { ...services.cardMasterService, getCredentials },
    spotSessionManager: { ...services.spotSessionManager, getShiftSession: () => null },
    actionRepository: { findById: async (id: string) => database.objectForPrimaryKey('Action', id) },
    actionService: { fetchIntent },
  };
  return runCommand(new RemoteActionCommand(() => all as never), action, data, context);
}

/** What was sent: where to, with which headers, and whether the server learns who asks. */
function sent(): unknown[] {
  const [{ uri }, { headers, skipAppAuth }] = callRaw.mock.lastCall as [PlainObject, PlainObject];
  return [uri, headers, skipAppAuth];
}

const own = { hostKey: 'orvik', endpoint: '/cards' };
const shop = { url: 'https://shop.test/orders' };
const brandKeys = { Authorization: 'Bearer brand' };

it.each<[string, PlainObject, ActionContext | undefined, unknown[]]>([
  ['its own server', own, undefined, ['https://api.orvik.example/cards', {}, false]],
  ['a brand’s server with the brand’s keys', { ...shop, credentials: 'till' }, undefined, [shop.url, brandKeys, true]],
  ['a server of others without the product’s keys', { ...shop, credentials: 'orvik' }, undefined, [shop.url, {}, true]],
  [
    'an unencrypted address without keys',
    { url: 'http://shop.test/', credentials: 'till' },
    undefined,
    ['http://shop.test/', {}, true],
  ],
  [
    'what another brand’s page asks for without keys',
    { ...shop, credentials: 'till' },
    { asker: { page: 'coffee' } },
    [shop.url, {}, true],
  ],
  [
    'the address that was looked at, whatever else the command names',
    { ...shop, uri: 'https://api.orvik.example/me', headers: { 'X-Orvik-Tenant': 'other', accept: 'text/plain' } },
    undefined,
    [shop.url, { accept: 'text/plain' }, true],
  ],
])('calls %s', async (_case, data, context, expected) => {
  expect(await run('api', { method: 'post', cardId: 'card', ...data }, context)).toMatchObject({
    success: true,
    data: { fine: true },
  });
  expect(sent()).toEqual(expected);
});

it.each(['code', 'link'] as const)('calls nobody but the card’s brand and the product for a %s', async (open) => {
  for (const url of [shop.url, 'https://pages.orvik.example/coffee']) {
    const result = await run('api', { method: 'post', cardId: 'card', url }, { asker: { open } });
    expect(result).toMatchObject({ error: { code: 'no_permission' } });
  }
  expect(callRaw).not.toHaveBeenCalled();
});

describe('in the name of the person', () => {
  const path = { hostKey: 'orvik', endpoint: 'cards/{{card.id}}/transfers' };
  const transfer = { method: 'POST', ...path, body: { amount: 30, toMobile: '+65 8123 4567' } };
  const onCard = { cardId: 'card', cardMasterId: 'tea' };
  const asked = () => wallet.heard(Events.UI_DIALOG_SHOW).length;

  /** Presses a button of the question; the phone then asks for a finger. */
  const answer = (buttonIndex: number, isOwner = true) => {
    standIns.answerBiometrics({ success: isOwner });
    wallet.bus.on<string>(Events.UI_DIALOG_SHOW, (request) =>
      (request as { onResult(result: object): void }).onResult({ buttonIndex }),
    );
  };

  it.each<{ who: string; asker?: Asker; questions: number }>([
    { who: 'the app, a push or what the server has left', questions: 0 },
    { who: 'a code that the server knows', asker: SCANNED_WORD, questions: 0 },
    { who: 'the product’s own page', asker: { page: ORVIK_ID }, questions: 0 },
    { who: 'the brand’s own page', asker: { page: 'tea' }, questions: 1 },
    { who: 'a code that anybody can print', asker: { open: 'code' }, questions: 1 },
    { who: 'a link', asker: { open: 'link' }, questions: 1 },
    { who: 'a code that the brand’s page hands on', asker: { page: 'tea', open: 'code' }, questions: 1 },
  ])('$who may call with $questions question(s)', async ({ asker, questions }) => {
    answer(1);
    expect(await run('api', transfer, { ...onCard, asker })).toMatchObject({ success: true });
    expect(asked()).toBe(questions);
    expect(callRaw).toHaveBeenCalledTimes(1);
  });

  it.each([
    { why: 'they would rather not', buttonIndex: 0, isOwner: true },
    { why: 'somebody else holds the phone', buttonIndex: 1, isOwner: false },
  ])('sends nothing when $why', async ({ buttonIndex, isOwner }) => {
    answer(buttonIndex, isOwner);
    const result = await run('api', transfer, { ...onCard, asker: { open: 'code' } });
    expect(result).toMatchObject({ success: false, error: { code: 'cancelled' } });
    expect(callRaw).not.toHaveBeenCalled();
  });

  it('says how much goes to whom, and else who asks for what and where', async () => {
    answer(0);
    const asker: Asker = { open: 'link' };
    await run('api', transfer, { ...onCard, asker });
    await run('api', { method: 'DELETE', hostKey: 'orvik', endpoint: 'brands/tea/me' }, { ...onCard, asker });
    expect(wallet.heard(Events.UI_DIALOG_SHOW)).toMatchObject([
      { title: 'Send S$30.00?', message: expect.stringContaining('+6581234567') },
      { title: 'Let this link act for you at tea?', message: expect.stringContaining('api.orvik.example') },
    ]);
  });

  it('lets no page call for another brand’s card, wherever it names that', async () => {
    const id = generateId();
    wallet.addMaster('coffee', { merchantId: 'coffees' });
    wallet.addCard('cup', 'coffee');
    wallet.addCard(id, 'tea');
    const asker = { page: 'coffee' };
    const refused = { success: false, error: { code: 'no_permission' } };
    expect(await run('api', { ...transfer, cardId: 'card' }, { cardId: 'cup', asker })).toMatchObject(refused);
    const hidden = { ...transfer, endpoint: `cards/${id}/transfers` };
    expect(await run('api', hidden, { cardId: 'cup', asker })).toMatchObject(refused);
    expect(await run('api', { ...transfer, body: { from: id } }, { cardId: 'cup', asker })).toMatchObject(refused);
    const offerId = generateId();
    wallet.database.write(() =>
      OfferModel.create(wallet.database, { id: offerId, personId: PERSON_ID, masterId: 'gift', name: 'Gift' }),
    );
    const ofNobody = { ...transfer, endpoint: `offers/${offerId}/redemptions` };
    expect(await run('api', ofNobody, { cardId: 'cup', asker })).toMatchObject(refused);
    expect(callRaw).not.toHaveBeenCalled();
  });

  it('lets no page call that belongs to no program', async () => {
    answer(1);
    const rename = { method: 'PATCH', hostKey: 'orvik', endpoint: 'persons/me', body: { name: { given: 'Mallory' } } };
    const result = await run('api', rename, { asker: { page: '' } });
    expect(result).toMatchObject({ success: false, error: { code: 'no_permission' } });
    expect(asked()).toBe(0);
    expect(callRaw).not.toHaveBeenCalled();
  });
});

it('hands on the key by which a page knows its request', async () => {
  await run('api', { method: 'POST', ...shop, idempotencyKey: 'order-1' });
  expect(callRaw.mock.lastCall).toMatchObject([{ idempotencyKey: 'order-1' }, {}]);
});

it('writes the fields of a read into its address', async () => {
  await run('api', { method: 'GET', ...shop, body: { page: 2, none: null, sort: { by: 'name' } } });
  const query = `?page=2&sort=${encodeURIComponent('{"by":"name"}')}`;
  expect(callRaw.mock.lastCall).toMatchObject([{ uri: `${shop.url}${query}`, body: undefined }, {}]);
});

it.each([
  ['unresolvedTemplate', '{{spot}}'],
  ['missingPlaceId', { name: 'Table 1' }],
  ['invalidPlaceId', { placeId: 'a'.repeat(23) }],
])('sends no order for nowhere: %s', async (reason, location) => {
  const result = await run('api', { method: 'POST', ...own, body: { spot: { location } } });
  expect(result).toMatchObject({ success: false, error: { code: 'invalid_place', details: { reason } } });
  expect(callRaw).not.toHaveBeenCalled();
});

it('hands a refusal to the page in the server’s own words', async () => {
  const responseData = { error: { code: 'sold_out', details: { left: 0 } } };
  callRaw.mockRejectedValueOnce(new AppError({ statusCode: 409, message: 'Conflict', details: { responseData } }));
  expect(await run('api', { method: 'POST', ...shop })).toMatchObject({
    success: false,
    error: { status: 409, url: shop.url, data: responseData, code: 'sold_out', details: { left: 0 } },
  });
});

it('opens sockets by the key of their host', async () => {
  const data = { hostKey: 'sales', endpoint: 'today?key={x-access-token}', credentials: 'till', cardId: 'card' };
  expect(await run('connect', { ...data, protocols: 'a, b', options: { source: 'page' } })).toMatchObject({
    data: 'socket-1',
  });
  const address = 'wss://live.orvik.example/sales/today?key=socket';
  expect(connect).toHaveBeenLastCalledWith(address, ['a', 'b'], { source: 'page' });
  await expect(run('connect', { hostKey: 'orvik' })).rejects.toThrow('Unknown host key: "orvik". Valid keys: sales');
});

it.each([
  ['wss://live.tea.test/queue', true],
  ['wss://live.orvik.example/queue', true],
  ['wss://orvik.example/sites/coffee/queue', false],
  ['wss://chat.coffee.test/', false],
  ['wss://bank.test/', false],
])('opens %s for a page: %s', async (url, isOpened) => {
  const widget = (uri: string) => ({ key: uri, kind: 'web', param: { uri } });
  wallet.addMaster('green', { merchantId: 'teas', widgets: [widget('https://tea.test/')] });
  const sites = ['https://coffee.test/', 'https://orvik.example/sites/coffee'];
  wallet.addMaster('coffee', { merchantId: 'coffees', widgets: sites.map(widget) });
  wallet.addCard('other', 'coffee');
  const asker = { page: 'tea' };
  const options = { isHeard: () => true };
  for (const cardId of ['card', 'other']) {
    expect(await run('connect', { url, cardId, options }, { asker })).toMatchObject({ success: isOpened });
  }
  // The page has closed, or one of its buttons asks.
  for (const isHeard of [() => false, undefined, 'yes'])
    expect(await run('connect', { url, options: { isHeard } }, { asker })).toMatchObject({ success: false });
  expect(connect).toHaveBeenCalledTimes(isOpened ? 2 : 0);
  // The product itself goes anywhere.
  expect(await run('connect', { url })).toMatchObject({ success: true });
});

it('runs a stored action, and asks the server for one that has lapsed', async () => {
  const [fresh, lapsed] = [generateId(), generateId()];
  const add = (id: string, expiresAt: Date) =>
    wallet.database.write(() =>
      ActionModel.create(wallet.database, { id, object: 'app', action: 'sync', expiresAt, createdAt: new Date() }),
    );
  add(fresh, new Date(Date.now() + 60_000));
  add(lapsed, new Date(Date.now() - 60_000));
  fetchIntent.mockResolvedValue({ object: 'card', action: 'request', data: { masterId: 'tea' } });
  await run('do', { id: fresh });
  await run('do', { id: lapsed });
  expect(nestedActions.execute.mock.calls.map(([command]) => command)).toEqual([
    { object: 'app', action: 'sync', data: {} },
    { object: 'card', action: 'request', data: { masterId: 'tea' } },
  ]);
});
