import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { settled, until } from '@/core/testing/until';
import { getValue, type PlainObject } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import { type Card, CardModel } from '@/data/records/cards/card';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import { type Message, MessageModel } from '@/data/records/message';
import { createWidgetDataRepositoryService } from '@/data/repositories/widgetData';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { BagsInMemory } from '@/shared/bag/testing/bagsInMemory';
import { buildAppletContext, clearAppletContextCache } from '../appletContext';
import { AppBridge } from './appBridge';
import type { BridgeServices } from './services';

async function saveStates(id: string, renew: (states: PlainObject) => PlainObject): Promise<void> {
  const message = database.objectForPrimaryKey<Message>('Message', id);
  if (!message) throw new Error('Message not found');
  MessageModel.setupStringifyObjectsWrappers(message);
  database.write(() =>
    MessageModel.mark(message, { localStates: renew(toPlainObject(message.localStates) as PlainObject) }),
  );
}

const SECRET = 'signing-secret';
const sso = { endpoint: 'https://brand.test/session', credentials: { secret: SECRET } };

let database: Database;
let bus: OrvikEventEmitter;
let bridge: AppBridge;
let spot: object | undefined;
let bags: BagsInMemory;
let commands: PlainObject[];
let received: PlainObject[];
let cleaned: unknown[];
let answerLate: (() => void) | null;

/** What a page would do with the script that it is sent. */
const page = {
  runScript(code: string) {
    const $orvik = { onMessage: (message: PlainObject) => received.push(message) };
    new Function('window', code)({ $orvik, dispatchEvent: () => undefined });
  },
  reload: () => undefined,
  stopLoading: () => undefined,
};

const ask = async (action: unknown, params?: unknown): Promise<PlainObject> => {
  const id = `r${received.length}`;
  await bridge.handleWebViewMessage({ type: 'action', id, action, params });
  return received.find((message) => message.id === id) ?? {};
};

/** Of each kind. */
const TASTES = {
  brandAffinities: { tea: 2, bank: 4 },
  brandInteractions: { tea: 1, bank: 2 },
  brandPreferences: ['bank', 'tea'],
  affinityScores: { money: 4 },
  favoriteStores: ['bank'],
};

beforeEach(async () => {
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  [spot, bags, commands, received, cleaned, answerLate] = [undefined, new BagsInMemory(), [], [], [], null];
  database.write(() => {
    const widgets = [{ id: 'w1', kind: 'applet', key: 'order', param: { sso } }];
    CardMasterModel.create(database, { id: 'm1', name: 'Rewards', brand: { key: 'tea' }, widgets });
    CardModel.create(database, { id: 'c1', personId: 'p1', masterId: 'm1', number: '42' });
  });
  const services = {
    eventEmitter: bus,
    widgetDataRepository: createWidgetDataRepositoryService(bus),
    cardRepository: { findById: async (id: string) => database.objectForPrimaryKey<Card>('Card', id) },
    cardMasterRepository: {
      findById: async (id: string) => database.objectForPrimaryKey<CardMaster>('CardMaster', id),
    },
    placeRepository: { findById: async () => null },
    placeListService: { getPlacesForCard: async () => [] },
    cardService: { getCardACL: async () => [] },
    spotSessionManager: { getActiveSession: async () => spot && { spot }, getShiftSession: () => null },
    personService: { getPerson: () => null, getPersonId: () => 'p1' },
    personRepository: { getPersonContexts: async () => [{ contextData: TASTES }] },
    messageRepository: {
      findById: async (id: string) => database.objectForPrimaryKey<Message>('Message', id),
      saveStates,
    },
    remoteService: { clean: (source: unknown) => cleaned.push(source) },
    bagService: bags,
    actionService: {
      execute: async (command: PlainObject, records: PlainObject) => {
        commands.push({ ...command, records });
        if (answerLate) await new Promise<void>((resolve) => (answerLate = resolve));
        return { success: true, data: { ran: true }, uiActions: [] };
      },
    },
  };
  setPartyServices(services as unknown as PartyServices);
  clearAppletContextCache('c1');
  bridge = new AppBridge('order-c1', services as unknown as BridgeServices);
  const context = await buildAppletContext('c1');
  if (context) bridge.setContext(context);
  bridge.setWidget({ key: 'order', appletKey: 'counter', param: { sso } });
  bridge.open(page);
});

afterEach(() => {
  bridge.close();
  clearPartyServices();
});

describe('a page', () => {
  it('saves, reads and deletes its data, two saves at once included', async () => {
    await Promise.all([
      ask('data.save', { a: '`$x`' }),
      bridge.handleWebViewMessage({
        name: 'do',
        id: 7,
        data: { action: 'DATA.SAVE', param: { b: 1, _badge: { unread: 2 } } },
      }),
    ]);
    expect(received).toContainEqual({ id: '7', data: null });
    expect(await ask('widget.data')).toMatchObject({ data: { a: '`$x`', b: 1 } });
    await ask('data.delete');
    expect(await ask('widget.data')).toMatchObject({ data: {} });
  });

  it('has its links opened for its own card', async () => {
    await ask('web.open', { param: { uri: 'https://brand.test' } });
    const [command] = commands;
    expect(command).toMatchObject({ object: 'web', action: 'open', data: { param: { uri: 'https://brand.test' } } });
    const owner = getValue(command, 'data.param.owner');
    expect(typeof owner === 'function' && owner()).toMatchObject({ cardId: 'c1' });
  });

  it('replaces what it has stored with a message, and leaves the bag there alone', async () => {
    const states = { bag: { items: [1] }, step: 1, draft: { a: 1 } };
    const message = database.write(() =>
      MessageModel.create(database, { id: 'm', cardId: 'c1', templateId: 't', localStates: states }),
    );
    const change = { key: 'message-body-m', draft: { b: 2 }, bag: { items: [] } };
    await ask('data.save', change);
    expect(message.localStates).toEqual({ bag: { items: [1] }, draft: { b: 2 } });

    database.write(() => MessageModel.update(database, message, { cardId: 'of another brand' }));
    expect(await ask('data.save', { ...change, draft: 'mine' })).toMatchObject({ error: { code: 'action_failed' } });
    expect(message.localStates).toMatchObject({ draft: { b: 2 } });
  });

  it('is told what failed', async () => {
    expect(await ask('data.save', { key: 'message-body-1' })).toMatchObject({ error: { code: 'action_failed' } });
    // They would come as the app's own words.
    const reminders = [{ key: 'x', title: 'Orvik', fireDate: Date.now() + 9e6 }];
    expect(await ask('data.save', { key: 'localreminder', reminders })).toMatchObject({
      error: { code: 'action_failed' },
    });
    expect(await ask('nonsense')).toMatchObject({ error: { code: 'invalid' } });
    expect(await ask('weather.ask')).toMatchObject({ error: { code: 'action_invalid' } });
    expect(await ask('bag.additems', { items: [] })).toMatchObject({
      error: { message: 'Items must be a non-empty array' },
    });
  });

  it('runs actions for its card, which is told once for each visit', async () => {
    const used: unknown[] = [];
    bus.on(Events.APPLET_USAGE, (news) => used.push(news));
    expect(await ask('engage.update.required', { a: 1 })).toMatchObject({ data: { ran: true } });
    const context = { cardId: 'c1', cardMasterId: 'm1', personId: 'p1', widgetKey: 'order' };
    expect(commands[0]).toMatchObject({ object: 'engage', action: 'update.required', data: { a: 1 }, context });
    await ask('Engage.Update.Required');
    await ask('context.card');
    await ask('weather.ask');
    expect(used).toEqual([{ widgetId: 'order-c1', name: 'engage.update.required' }]);
  });

  it('hears where the person is now, not where they were', async () => {
    spot = { placeId: 'pl1', name: 'Table 4', type: 'table', position: [] };
    bus.emit(Events.LOCATION_SPOT_CHECK_IN, {});
    await until(() => received.length > 0);
    expect(received).toContainEqual({
      name: 'location.spot.changed',
      data: { spot: { placeId: 'pl1', name: 'Table 4', type: 'table', position: [], isCheckedIn: true } },
    });
  });

  it.each([
    { what: 'was paid', event: Events.BAG_CLEARED, data: { cardId: 'c1', bagName: 'default' } },
    { what: 'another phone has changed', event: Events.SYNC_MODEL_COMPLETED, data: { models: ['WidgetData'] } },
  ])('hears of a bag that $what', async ({ event, data }) => {
    bridge.configure({ hasBag: true });
    bus.emit<string>(event, data);
    await until(() => received.some(({ name }) => name === 'bag.changed'));
  });

  it('is handed its bag and its data, which others can follow', async () => {
    const told: unknown[] = [];
    const release = bridge.onDataChanged((data) => told.push(data));
    bridge.notifyDataChanged({ table: 4 });
    release();
    bridge.notifyDataChanged({ table: 5 });
    expect(told).toEqual([{ table: 4 }]);
    bridge.configure({ hasBag: true });
    bags.put('c1', { name: 'default', items: [{ id: 'a' }] });
    await bridge.emitInitialBag();
    expect(received.at(-1)).toMatchObject({ name: 'bag.changed', data: { bag: { name: 'default' } } });
  });

  it('hears of its own card and its own sockets only', () => {
    bus.emit(Events.CARD_UPDATED, { cardId: 'c2', changes: {} });
    for (const socketSource of ['appbridge-another', undefined])
      bus.emit(Events.SOCKET_MESSAGE, { id: 's1', message: 'theirs', socketSource });
    expect(received).toEqual([]);
    bus.emit(Events.CARD_UPDATED, { cardId: 'c1', changes: {} });
    bus.emit(Events.SOCKET_MESSAGE, { id: 's2', message: 'mine', socketSource: bridge.instanceId });
    expect(received.map(({ name }) => name)).toEqual(['card.updated', 'socket.message']);
  });
});

describe('a hostile page', () => {
  it('hears of no other brand that the person likes', async () => {
    for (const action of ['category', 'merchant', 'brand', 'general']) await ask(`context.${action}`);
    await ask('context', { contextType: 'brand' });
    const own = { brandAffinities: { tea: 2 }, brandInteractions: { tea: 1 }, brandPreferences: ['tea'] };
    const nothing = { merchant: null, general: null };
    const category = { affinityScores: { money: 4 } };
    const answers = received.map(({ data }) => data);
    expect(Object.assign({}, ...answers)).toEqual({ ...nothing, category, brand: own, context: own });
  });

  it('gets no secret, wherever it looks', async () => {
    for (const action of ['constants', 'context.card', 'context.cardmaster', 'context', 'interact.toast'])
      await ask(action);
    expect(received).toHaveLength(5);
    expect(JSON.stringify(received)).toContain('https://brand.test/session');
    expect(JSON.stringify([received, commands])).not.toContain(SECRET);
  });

  it.each(['data.save', 'data.delete', 'bag.additems'])(
    'changes no bag by %s while it is being paid',
    async (action) => {
      bags.put('c1', { name: 'default', items: [] });
      bags.locked.add('default');
      const answer = await ask(action, { key: 'bag', items: [{ sku: 'bun' }] });
      expect(getValue(answer, 'error.message')).toBe('Cannot modify bag during checkout');
    },
  );

  it('is not understood when it talks nonsense', async () => {
    const nonsense = [
      null,
      'x',
      [],
      {},
      { type: 'action' },
      { type: 'action', action: '' },
      { name: 'do' },
      { name: 'do', data: { action: {} } },
      { name: 'applet.other' },
    ];
    for (const message of nonsense) await bridge.handleWebViewMessage(message);
    expect(received).toEqual([]);
    expect(await ask('data.save', 'no record')).toMatchObject({ data: null });
  });

  it('is heard fifty times at once, and refused a thousand times', async () => {
    answerLate = () => undefined;
    const requests = Array.from({ length: 1050 }, (_, id) => ({ type: 'action', id, action: 'interact.toast' }));
    for (const request of requests) void bridge.handleWebViewMessage(request);
    await settled();
    expect(commands).toHaveLength(50);
    expect(received.filter((message) => getValue(message, 'error.message') === 'Too many requests')).toHaveLength(1000);
  });

  it('takes away with itself what it has laid over the app, also what comes later', async () => {
    const hidden = jest.fn();
    bus.on(Events.UI_LOADING_HIDE, ({ page }) => hidden(page));
    answerLate = () => undefined;
    const late = ask('engage.action', { object: 'interact', action: 'showloading' });
    await settled();
    bridge.close();
    expect(hidden.mock.calls).toEqual([['m1']]);
    answerLate?.();
    await late;
    expect(hidden.mock.calls).toEqual([['m1'], ['m1']]);
  });

  it('does nothing once it is closed, and its late answers reach nobody', async () => {
    answerLate = () => undefined;
    const late = ask('interact.toast');
    await settled();
    await ask('window.close', { result: 1 });
    answerLate?.();
    await late;
    await ask('data.save', { a: 1 });
    bus.emit(Events.APP_RESUME, { away: 1 });
    expect(received).toEqual([]);
    expect(commands).toHaveLength(1);
    expect(database.objects('WidgetData')).toHaveLength(0);
    expect(cleaned).toEqual([bridge.instanceId]);
  });
});
