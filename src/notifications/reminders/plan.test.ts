import { globalI18nManager } from '@/core/i18n/manager';
import { readPayload } from '../pushPayload';
import { parseCardIdFromReminderId, reminderIds } from './ids';
import { chooseReminders, planCandidates, type ReminderRecords } from './plan';
import { FOUR_PM, TEN_AM, toNotification } from './reminder';

beforeAll(() => globalI18nManager.init());

const now = new Date(2026, 2, 3, 12);
/** A day of March 2026, and an hour of it. */
const march = (day: number, hour = 0, minute = 0): Date => new Date(2026, 2, day, hour, minute);
const none: ReminderRecords = { cards: [], masters: [], offers: [], messages: [], bags: new Map(), widgetData: [] };
const preferences = { card: { days: 14, timeOfDay: TEN_AM }, offer: { days: 7, timeOfDay: FOUR_PM } };

const card = { id: 'c1', masterId: 'm1', endTime: null };
const masters = [{ id: 'm1', name: 'Umaroku Ramen Club', brand: { short: 'Umaroku' } }];
const offer = (id: string, more: object) => ({
  id,
  masterId: 'm1',
  cardId: 'c1',
  kind: 'voucher' as const,
  state: 'active',
  brand: 'Umaroku',
  name: '',
  title: 'Ramen night',
  visible: true,
  deletedAt: null,
  purgeTime: null,
  ...more,
});
const ticket = (id: string, more: object) => offer(id, { kind: 'ticket', ...more });

const plan = (records: Partial<ReminderRecords>, wishes = preferences) =>
  chooseReminders([...planCandidates({ ...none, masters, ...records }, wishes)], now).sort(
    (one, other) => +one.fireAt - +other.fireAt,
  );
/** Each reminder by its day and hour, and what it says. */
const told = (...given: Parameters<typeof plan>) =>
  plan(...given).map(
    ({ fireAt, body }) => `${fireAt.getDate()}.${fireAt.getMonth() + 1}. ${fireAt.getHours()} ${body}`,
  );

describe('a card', () => {
  const accepted = { ...card, when: { accepted: march(1, 15, 20) }, flow: { steps: ['register', 'done'] } };

  it('that was taken and not registered calls three times, and never of its end', () => {
    const cards = [{ ...accepted, endTime: new Date(2026, 5, 1) }] as ReminderRecords['cards'];
    expect(told({ cards })).toEqual([
      "8.3. 10 You accepted a card 7 days ago but haven't registered",
      "31.3. 10 You accepted a card 30 days ago but haven't registered",
    ]);
  });

  it('calls once before it ends, unless its brand or the person wants none of it', () => {
    const ending = [{ ...accepted, when: { ...accepted.when, registered: march(2) }, endTime: march(31, 18) }];
    const cards = ending as ReminderRecords['cards'];
    expect(told({ cards })).toEqual(['17.3. 10 Your card expires in 14 days']);
    expect(told({ cards }, { ...preferences, card: { days: -1, timeOfDay: TEN_AM } })).toEqual([]);
    expect(told({ cards }, { ...preferences, card: { days: 0, timeOfDay: TEN_AM } })).toEqual([
      '31.3. 10 Your card expires today',
    ]);
    expect(told({ cards, masters: [{ ...masters[0], options: { noExpiryReminder: true } }] as never })).toEqual([]);
  });
});

describe('offers', () => {
  it('of a card that end or start on one day share a reminder, which leads to the first of them', () => {
    const offers = [
      offer('o2', { endTime: march(20, 23) }),
      offer('o1', { endTime: march(20, 18) }),
      offer('o3', { state: 'pending', startTime: march(9, 8), endTime: march(9, 9) }),
      offer('o4', { startTime: march(9, 8) }),
    ];
    expect(told({ offers })).toEqual(['9.3. 10 1 offer starting today', '13.3. 16 2 offers expiring in 7 days']);
    expect(plan({ offers }).map(({ id, nav }) => [id, nav])).toEqual([
      ['offer-start::c1::Mon Mar 09 2026', { route: [{ card: { id: 'c1' } }, { offer: { id: 'o4' } }] }],
      ['offer-expiry::c1::Fri Mar 20 2026', { route: [{ card: { id: 'c1' } }, { offer: { id: 'o1' } }] }],
    ]);
  });

  it.each([
    ['used', { when: { redeemed: march(2) }, redemption: { remain: 0, limit: 1 } }],
    ['given away', { state: 'transferring' }],
    ['deleted', { deletedAt: march(2) }],
    ['hidden', { visible: false }],
    ['cleared away by then', { purgeTime: march(10) }],
    ['of no card', { cardId: null }],
  ])('call nobody when they are %s', (_why, more) => {
    const endTime = march(20, 18);
    expect(
      told({ offers: [offer('o1', { endTime, ...more }), ticket('t1', { startTime: march(19), endTime, ...more })] }),
    ).toEqual([]);
  });
});

it('calls exactly an hour before the first of several tickets, and names its time', () => {
  const checkin = { startTime: march(7, 17, 30).toISOString(), endTime: march(7, 22).toISOString() };
  const offers = [
    ticket('t2', { startTime: march(7, 19, 30), checkin }),
    ticket('t1', { startTime: march(7, 19), checkin }),
    ticket('t3', { masterId: 'm2', startTime: march(7, 20), title: 'Concert' }),
  ];
  const wishes = { ...preferences, offer: { days: -1, timeOfDay: TEN_AM } };
  expect(plan({ offers }, wishes).map(({ fireAt, body }) => [fireAt, body])).toEqual([
    [march(7, 16, 30), expect.stringMatching(/^Ramen night check-in opens at 5:30/)],
    [march(7, 18), expect.stringMatching(/^Ramen night starts at 7pm/)],
    [march(7, 19), expect.stringMatching(/^Concert starts at 8pm/)],
  ]);
});

it('calls once for a message that nobody has opened', () => {
  const message = { id: 'x', cardId: 'c1', kind: 'message', subject: '', createdAt: march(3, 23, 50), purgeTime: null };
  const messages = [
    message,
    { ...message, id: 'y', cardId: null, subject: 'Hello' },
    { ...message, id: 'viewed', when: { viewed: now } },
    { ...message, id: 'receipt', kind: 'receipt' },
  ] as ReminderRecords['messages'];
  expect(told({ messages }).sort()).toEqual(['5.3. 10 Hello', '5.3. 10 You have an unread message']);
  expect(plan({ messages }).find(({ body }) => body === 'Hello')?.nav).toEqual({ route: [{ message: { id: 'y' } }] });
});

it('calls for what lies in a bag, as long as it can be bought', () => {
  const bag = { items: [{ quantity: 1 }, { quantity: 2 }, {}], modifiedAt: march(2, 9).toISOString() };
  const bagOf = (more: object) => ({ cards: [card], bags: new Map([['c1', { ...bag, ...more }]]) });
  const text = 'You have 3 items in your bag';
  expect(told(bagOf({}))).toEqual([`4.3. 10 ${text}`, `9.3. 10 ${text}`, `16.3. 10 ${text}`]);
  expect(told(bagOf({ policy: { checkout: { endTime: march(8).toISOString() } } }))).toEqual([`4.3. 10 ${text}`]);
  expect(told(bagOf({ items: [{ quantity: 0 }] }))).toEqual([]);
});

it('calls when a brand has set it, and leads to the card unless it says where', () => {
  const fireDate = march(4, 7, 13).getTime();
  const nav = { route: ['Places', {}] };
  const reminders = [
    { key: 'tea', title: 'Tea', body: 'is ready', fireDate },
    { key: 'shop', fireDate, nav },
    { key: 'never', fireDate: null },
    { fireDate },
  ];
  const widgetData = [{ cardId: 'c1', data: { reminders } }] as unknown as ReminderRecords['widgetData'];
  expect(plan({ widgetData })).toEqual([
    expect.objectContaining({
      id: 'widget-reminder::c1::tea',
      fireAt: march(4, 7, 13),
      body: 'is ready',
      nav: { route: [{ card: { id: 'c1' } }] },
    }),
    expect.objectContaining({
      id: 'widget-reminder::c1::shop',
      nav: { ...nav, asker: { page: '', isKept: true } },
    }),
  ]);
});

it('leaves out what matters least when there is more than phones hold', () => {
  const offers = Array.from({ length: 60 }, (_, at) => offer(`o${at}`, { cardId: `c${at}`, endTime: march(20, 18) }));
  const tickets = Array.from({ length: 10 }, (_, at) =>
    ticket(`t${at}`, { masterId: `m${at}`, startTime: march(13, 18) }),
  );
  const kinds = plan({ offers: [...offers, ...tickets] }).map(({ kind }) => kind);
  expect(kinds).toHaveLength(50);
  expect(kinds.filter((kind) => kind === 'ticketStart')).toHaveLength(10);
});

it('carries a picture, what it tells of, and where it leads', () => {
  const pictures = [{ ...masters[0], images: [{ front: 'https://brand/first' }, { front: 'https://brand/second' }] }];
  const endTime = march(31, 18);
  const cards = [
    { ...card, endTime, imageIndex: 1 },
    { ...card, id: 'c2', endTime, cardImage: { front: 'https://own/' } },
  ] as ReminderRecords['cards'];
  const offers = [offer('o1', { endTime, images: [{ url: 'https://offer/' }] }), offer('o2', { endTime })];
  const all = plan({ cards, offers, masters: pictures as never }).map(toNotification);
  expect(all.map(({ image }) => image).sort()).toEqual(['https://brand/second', 'https://offer/', 'https://own/']);
  const { data } = all.find(({ image }) => image === 'https://offer/') ?? {};
  expect(data).toMatchObject({ id: 'o1', ids: 'o1,o2', cardId: 'c1', model: 'Offer', type: 'reminder' });
  expect(readPayload(data ?? {})?.nav).toEqual({ route: [{ card: { id: 'c1' } }, { offer: { id: 'o1' } }] });
});

it.each([
  [reminderIds.cardReg('c1', 7), 'c1'],
  [reminderIds.offerExpiry('c1', march(3)), 'c1'],
  [reminderIds.ticketStart('c1', 'm1', march(3)), 'c1'],
  [reminderIds.messageUnread('', 'letter'), ''],
  ['card-reg::7', undefined],
  ['card-reg', undefined],
])('finds the card in %s', (id, cardId) => {
  expect(parseCardIdFromReminderId(id)).toBe(cardId);
});

it('leads from what a page has saved with no more rights than the page has', () => {
  const pendingRedemption = { actions: [{ object: 'remote', action: 'api', data: {} }] };
  const nav = { route: ['OfferDetail', { pendingRedemption }] };
  const data = { reminders: [{ key: 'r', fireDate: march(9).getTime(), nav }] };
  const widgetData = [{ cardId: 'c1', data }] as unknown as ReminderRecords['widgetData'];
  const [reminder] = planCandidates({ ...none, cards: [card], masters, widgetData } as ReminderRecords, preferences);
  const asker = { page: 'm1', isKept: true };
  expect(reminder?.nav.route).toMatchObject([
    'OfferDetail',
    { pendingRedemption: { actions: [{ context: { asker } }] } },
  ]);
});
