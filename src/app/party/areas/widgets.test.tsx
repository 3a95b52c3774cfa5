import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import type { PlainObject } from '@/core/util/objects';
import { ActionModel } from '@/data/records/action';
import { MessageModel } from '@/data/records/message';
import { OfferModel } from '@/data/records/offers/offer';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { linkControls } from '@/platform/links/index.web';
import type { BaseWidget } from '@/widgets/baseWidget';
import { readDefinition } from '@/widgets/definitions/readDefinition';
import type { WidgetContext } from '@/widgets/types';
import { createWidget } from '../services/areaServices';

const SPOT = { placeId: 'shop', sessionId: 's', name: 'Shop', createdAt: Date.now() - 60_000 };

const bus = new OrvikEventEmitter();
const actionService = { executeMultiple: jest.fn() };
const spotSessionManager = { getActiveSession: async () => SPOT };
const services = { eventEmitter: bus, actionService, spotSessionManager } as unknown as PartyServices;
let heard: PlainObject[];
let database: Database;

beforeEach(async () => {
  database = await openTestDatabase();
  setPartyServices(services);
  heard = [];
  actionService.executeMultiple.mockReset().mockResolvedValue({ success: true, uiActions: [] });
});
afterEach(clearPartyServices);
for (const event of [
  Events.NAVIGATION_REQUESTED,
  Events.UI_MODAL_SHOW,
  Events.UI_LOADING_SHOW,
  Events.UI_LOADING_HIDE,
  Events.ACTION_EXECUTED,
  Events.WIDGET_CHECKIN,
  Events.WIDGET_CHECKOUT,
]) {
  bus.on(event, (data: unknown) => heard.push({ event, ...(data as PlainObject) }));
}

async function build(widget: PlainObject, more: PlainObject = {}): Promise<BaseWidget> {
  const context = {
    cardId: 'c1',
    personId: 'anna',
    card: { id: 'c1', number: 'A 1', sharings: [] },
    cardMaster: { id: 'm1', name: 'Rewards', sharePolicies: [{ mode: 'invite', max: { generation: 2 } }] },
    acl: [],
    ...more,
  } as unknown as WidgetContext;
  const definition = readDefinition({ key: String(widget.kind), ...widget }, 'c1');
  const built = definition && createWidget(definition, context);
  if (!built) throw new Error('No widget');
  await built.initialize();
  return built;
}

it('shows and counts offers as they come and are looked at', async () => {
  const offers = await build({ kind: 'offer', param: { excludeKinds: ['ticket'] } });
  expect(offers.visible).toBe(false);
  const add = (id: string, kind: string) =>
    database.write(() =>
      OfferModel.create(database, { id, kind, masterId: 'o', personId: 'anna', cardId: 'c1', state: 'active' }),
    );
  const first = add('o1', 'discount');
  add('t1', 'ticket');
  expect(offers).toMatchObject({ visible: true, badge: { unread: 1, valid: 1 } });
  database.write(() => OfferModel.update(database, first, { when: { viewed: new Date() } }));
  expect(offers.badge).toEqual({ unread: undefined, valid: 1 });

  const told: unknown[] = [];
  for (const event of [Events.WIDGET_DATA_UPDATED, Events.WIDGET_LONG_PRESSED]) {
    bus.on<string>(event, (news: unknown) => told.push(news));
  }
  await offers.activate();
  database.write(() => OfferModel.update(database, first, { title: 'Coffee' }));
  await offers.onLongPress();
  expect(told).toMatchObject([
    { kind: 'offer', count: 1, offers: [{ id: 'o1' }] },
    { kind: 'offer', count: 1, activeCount: 1 },
  ]);

  await offers.onPress('o1');
  const kinds = ['action', 'discount', 'voucher', 'pickup'];
  expect(heard).toMatchObject([{ route: 'OfferDetail', params: { offerId: 'o1', cardId: 'c1', kinds } }]);
});

it('counts in the words of a brand what is still good for something', async () => {
  const offers = await build({ kind: 'offer', label: '{{activeCount}} of {{count}}' });
  const offer = { masterId: 'o', personId: 'anna', cardId: 'c1', kind: 'discount', state: 'active' };
  const stored = database.write(() => OfferModel.create(database, offer));
  expect(offers.label).toBe('1 of 1');
  database.write(() => OfferModel.update(database, stored, { endTime: new Date(0) }));
  expect(offers.label).toBe('0 of 1');
});

it('counts messages without a kind as messages, and keeps hidden widgets hidden', async () => {
  const hidden = await build({ kind: 'message', visible: false });
  const messages = await build({ kind: 'message', label: '{{count}} from {{cardMaster.name}}{{nobody}}' });
  database.write(() => MessageModel.create(database, { id: 'm', templateId: 't', cardId: 'c1', kind: null }));
  expect(messages).toMatchObject({ visible: true, label: '1 from Rewards', badge: { unread: 1 } });
  expect(hidden.visible).toBe(false);
});

it('counts what the server tells the person about any card, and leads to it', async () => {
  const notices = await build({ kind: 'notify' });
  expect([notices.visible, notices.badge]).toEqual([true, null]);
  const notice = { object: 'engage', action: 'notify', personId: 'anna', cardId: 'other', data: { title: 'Hello' } };
  database.write(() => {
    ActionModel.create(database, { ...notice, id: 'hers' });
    ActionModel.create(database, { ...notice, id: 'ben', personId: 'ben' });
  });
  expect(notices.badge).toEqual({ unread: 1 });
  await notices.onPress();
  expect(heard).toMatchObject([{ route: 'Notifications', screen: 'NotificationList', params: { personId: 'anna' } }]);
});

it('runs the actions of the brand for this card, once for two taps', async () => {
  const steps = [{ object: 'app', action: 'navto', data: { to: '{{card.id}}' } }];
  const widget = await build({ kind: 'action', key: 'tour', param: { actions: steps } }, { spot: SPOT });
  await Promise.all([widget.onPress(), widget.onPress()]);
  expect(actionService.executeMultiple.mock.calls).toMatchObject([
    [[{ ...steps[0], context: { widgetKey: 'tour' } }], { context: { card: { id: 'c1' }, spot: SPOT } }],
  ]);
});

it('runs them on the word of the brand, and no further than a link may when nobody has tapped', async () => {
  const note = { object: 'interact', action: 'toast', data: { message: '{{card.id}} {{person.mobile}}' } };
  const widget = await build({ kind: 'action', param: note }, { person: { mobile: '65' } });
  widget.setNavParam(undefined);
  await widget.onPress();
  await widget.onPress();
  const [[[led]], [[tapped]]] = actionService.executeMultiple.mock.calls;
  expect(led).toMatchObject({ data: { message: 'c1 65' }, context: { asker: { open: 'link' } } });
  expect(tapped).toMatchObject({ data: { message: '{{card.id}} 65' } });
  expect(tapped.context).toEqual({ widgetKey: 'action', asker: { page: 'm1', isKept: true } });
});

it('asks whoever was led there by a link, which may do less, and takes their yes for a tap', async () => {
  const answers = [0, 1];
  const asked: unknown[] = [];
  const stop = bus.on(Events.UI_DIALOG_SHOW, ({ title, speaker, onResult }) => {
    asked.push([title, speaker]);
    onResult?.({ buttonIndex: answers.shift() ?? 0, buttonText: '', dismissed: false });
  });
  const booking = { object: 'form', action: 'showpicker', data: { type: 'date' } };
  const widget = await build({ kind: 'action', label: 'Book a table', param: booking });
  for (const _answer of [...answers]) {
    widget.setNavParam(undefined);
    await widget.onPress();
  }
  stop();
  expect(asked).toEqual(Array(2).fill(['Book a table', 'Rewards']));
  expect(actionService.executeMultiple.mock.calls).toMatchObject([
    [[{ context: { asker: { page: 'm1', isLed: true } } }], {}],
  ]);
});

it('shows all that the actions of the brand ask for, in their order, and tells that they ran', async () => {
  const asked = [
    { type: 'loading', payload: { message: 'Wait' } },
    { type: 'permission', payload: {} },
    { type: 'modal', payload: { modalType: 'rating' } },
    { type: 'loading', payload: { visible: false } },
  ];
  actionService.executeMultiple.mockResolvedValue({ success: false, uiActions: asked });
  const actions = [{ object: 'app', action: 'sync', data: {} }];
  await (await build({ kind: 'action', param: { actions } })).onPress();
  expect(heard).toMatchObject([
    { event: Events.UI_LOADING_SHOW, message: 'Wait' },
    { event: Events.UI_MODAL_SHOW, modalType: 'rating' },
    { event: Events.UI_LOADING_HIDE },
    { event: Events.ACTION_EXECUTED, widgetKind: 'action', cardId: 'c1', actions },
  ]);
});

it('has the card look anew where the person is, once its actions can check in, and follows its own data', async () => {
  const record = { data: { seat: 7 } };
  Object.assign(services, { widgetDataRepository: { findByKeyAndCardId: async () => record } });
  const widget = await build({ kind: 'action', param: { object: 'location', action: 'setspot' } });
  expect(heard).toEqual([]);
  await widget.activate();
  expect(heard).toMatchObject([{ event: Events.WIDGET_CHECKIN, cardId: 'c1', refreshSpot: true }]);
  bus.emit(Events.WIDGET_DATA_UPDATED, { widgetKey: 'action', cardId: 'c1' });
  await until(() => 'data' in widget && widget.data === record.data);
});

const CHECK_IN = { kind: 'checkin', param: { checkIn: { actions: [{ object: 'nfc', action: 'read' }] } } };
it.each([
  { answer: { success: true, uiActions: [] }, told: 1, why: 'is told' },
  { answer: { success: true, data: { deferred: true }, uiActions: [] }, told: 0, why: 'only waits for a card' },
  { answer: { success: false, error: { code: 'CANCELLED' }, uiActions: [] }, told: 0, why: 'was called off' },
])('checks in: $why', async ({ answer, told }) => {
  actionService.executeMultiple.mockResolvedValue(answer);
  await (await build(CHECK_IN)).onPress();
  expect(heard.filter(({ event }) => event === Events.WIDGET_CHECKIN)).toHaveLength(told);
});

it.each([
  [true, 1],
  [false, 2],
])('offers to share a card (%s) that has passed %i hands', async (isOffered, generation) => {
  const share = await build({ kind: 'share' }, { card: { id: 'c1', sharings: [], sharer: { generation } } });
  expect(await share.qualify()).toBe(isOffered);
});

it('opens links with escapes as they are, and none with an open placeholder', async () => {
  const link = await build({ kind: 'uri', param: { uri: 'https://x.y/a%20b?n={{card.number}}' } });
  await link.onPress();
  expect(linkControls.openedLinks).toEqual(['https://x.y/a%20b?n=A%201']);
  expect(await (await build({ kind: 'uri', param: { uri: 'https://x.y/{{card.nothing}}' } })).qualify()).toBe(false);
});
