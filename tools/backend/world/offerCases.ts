/** Lina's offers and tickets: one for each way in which a brand lets people use them. */
import type { PlainObject } from '@/core/util/objects';
import { partOf, type Row } from '../records';
import { BRANDS, type BrandKey } from './brands';
import { masterId, merchantId, ORVIK_ID } from './cardMasters';
import { DAY, HOUR, iso, type WorldRow, worldId } from './ids';
import { cardId, personId } from './people';
import { picture } from './pictures';
import { type Translations, voucherRow } from './voucher';

const HOLDER = 'lina';

interface Case {
  name: string;
  description: string;
  brand?: BrandKey;
  kind?: string;
  translations?: Translations;
  /** Like ones lie on each other. */
  count?: number;
  change?: (now: number) => PlainObject;
}

const inApp = (value: number) => ({ discount: { kind: 'percentage', value } });
const worth = (value: number) => ({ discount: { kind: 'fixed', value } });
const uses = (limit: number, remain = limit) => ({ redemption: { limit, remain, multiple: limit > 1 } });
const withAction = (object: string, action: string, data: PlainObject) => ({
  options: { actions: [{ object, action, data }] },
});
const toldLongAgo = (now: number) => ({ when: { issued: iso(now - 9 * DAY), notified: iso(now - 8 * DAY) } });

/** What the brand has issued under this title, for all who hold one. */
export const caseTemplateId = (title: string): string => worldId('offermaster', HOLDER, title);
const offerId = (brand: string, name: string, copy = 0): string => worldId('offer', HOLDER, brand, name, String(copy));

const FOR_FRIENDS = 'Cake for a friend';

const sharing = (name: string, minutes: number, now: number, when: PlainObject = {}) => ({
  id: worldId('sharing', HOLDER, name),
  sourceId: offerId('morrowbean', FOR_FRIENDS),
  sourceType: 'offer',
  mode: 'transfer',
  generation: 0,
  recipient: { name, mobile: '6590000001' },
  when,
  createdAt: iso(now - minutes * 60_000),
});

/** The first one is news, all others were told before. */
const CASES: readonly Case[] = [
  { name: 'Iced coffee', description: 'Any size. Show the code at the counter.', change: () => inApp(1) },
  { name: 'Three flat whites', description: 'One now, two for later.', change: () => ({ ...uses(3), ...inApp(1) }) },
  { name: 'S$5 voucher', description: 'Off your next order.', kind: 'voucher', count: 3, change: () => worth(5) },
  {
    name: 'S$20 voucher',
    description: 'Pays a part of your next order.',
    translations: { ja: { title: 'S$20分の商品券', description: '次のご注文のお支払いに使えます。' } },
    kind: 'voucher',
    change: () => ({ ...worth(20), options: { payment: true } }),
  },
  {
    name: 'Newspaper',
    description: 'Take one from the rack by the door. Nobody has to see a code.',
    change: () => ({ options: { skipCode: true, buttonLabel: 'Take one' } }),
  },
  {
    name: 'Barista class',
    description: 'One seat. We keep it for you.',
    change: () => ({ options: { redeemOnline: true } }),
  },
  {
    name: 'Cup from the bar',
    description: 'The code stands on the bar.',
    change: () => ({ redemption: { authorize: 'scan' } }),
  },
  {
    name: 'Locker for a day',
    description: 'Hold the phone to the locker’s door.',
    change: () => ({ redemption: { authorize: 'nfc' } }),
  },
  {
    name: 'Tea after coffee',
    description: 'For guests of Kettlewren, too.',
    change: () => ({
      ...withAction('interact', 'dialog', {
        title: 'Kettlewren',
        message: 'A table by the window is free.',
        cardRequired: true,
        cardMasterIds: [masterId('kettlewren')],
      }),
    }),
  },
  {
    name: 'Refill at your table',
    description: 'Check in at the café first.',
    change: () =>
      withAction('interact', 'dialog', { title: 'On its way', message: 'Stay seated.', contextRequired: true }),
  },
  {
    name: '15% off in the app',
    description: 'It is taken off your order by itself.',
    kind: 'discount',
    change: () => ({ ...inApp(0.15), redemption: { channels: ['orvik'] } }),
  },
  {
    name: 'Happy hour',
    description: 'Begins in a minute.',
    change: (now) => ({ state: 'pending', activeTime: iso(now + 60_000), startTime: iso(now + 60_000) }),
  },
  { name: 'Never seen', description: 'Nobody sees this.', change: () => ({ visible: false }) },
  {
    name: FOR_FRIENDS,
    description: 'Pass it on.',
    kind: 'voucher',
    change: (now) => ({
      ...inApp(1),
      state: 'transferring',
      sharings: [
        sharing('Kenji', 4000, now, { declined: iso(now - 3 * DAY) }),
        sharing('Emil', 3000, now, { cancelled: iso(now - 2 * DAY) }),
        sharing('Grandma', 50, now),
      ],
    }),
  },
  { name: 'Behind a hidden card', description: 'Comes back with its card.', brand: 'pagewright' },
];

function offer(
  { name, description, brand = 'morrowbean', kind = 'action', translations, change }: Case,
  copy: number,
  now: number,
): Row {
  const { redemption, discount, ...more } = change?.(now) ?? {};
  const row = voucherRow({
    id: offerId(brand, name, copy),
    masterId: caseTemplateId(name),
    merchantId: merchantId(brand),
    brand: BRANDS[brand].name,
    personId: personId(HOLDER),
    cardId: cardId(HOLDER, brand),
    image: picture(`${brand}-hero`),
    kind,
    title: name,
    description,
    translations,
    issuedAt: now - 2 * DAY,
    startsAt: now - 2 * DAY,
    endsAt: now + 30 * DAY,
    ...(discount ? { discount: discount as never } : {}),
  });
  const isNews = name === CASES[0]?.name;
  return {
    ...row,
    ...(!isNews && toldLongAgo(now)),
    redemption: { ...partOf(row, 'redemption'), ...(redemption as PlainObject) },
    ...more,
  };
}

interface Event {
  title: string;
  seats: readonly string[];
  /** From now. */
  startsIn: number;
  endsIn: number;
  mode: 'scan' | 'display' | 'auto';
  /** People for each ticket. */
  admits?: number;
  more?: PlainObject;
}

const place = { placeId: worldId('place', 'cinevane', 'Joo Chiat') };

/** All have their doors open. The first pair is news. */
const EVENTS: readonly Event[] = [
  {
    title: 'Midnight in Paper Town',
    seats: ['D7', 'D8'],
    startsIn: 0.4 * HOUR,
    endsIn: 2.5 * HOUR,
    mode: 'display',
    more: { options: { groupCheckin: true } },
  },
  { title: 'The Long Tide', seats: ['A1'], startsIn: 0.5 * HOUR, endsIn: 3 * HOUR, mode: 'scan', more: { place } },
  { title: 'Short films, long night', seats: ['B2', 'B3', 'B4'], startsIn: 0.6 * HOUR, endsIn: 5 * HOUR, mode: 'auto' },
  { title: 'Film club', seats: ['Members'], startsIn: -2 * HOUR, endsIn: 6 * HOUR, mode: 'display', admits: 5 },
  { title: 'Festival pass', seats: ['Pass'], startsIn: -26 * HOUR, endsIn: 40 * HOUR, mode: 'display' },
  { title: 'Yesterday’s matinee', seats: ['G1'], startsIn: -27 * HOUR, endsIn: -25 * HOUR, mode: 'scan' },
];

function ticket({ title, startsIn, endsIn, mode, admits = 1, more }: Event, seat: string, now: number): Row {
  const code = worldId('ticket', HOLDER, title, seat).slice(0, 12).toUpperCase();
  const [start, end] = [now + startsIn, now + endsIn];
  const isNews = title === EVENTS[0]?.title;
  return {
    _model: 'offer',
    id: worldId('offer', HOLDER, 'cinevane', title, seat),
    masterId: caseTemplateId(title),
    merchantId: merchantId('cinevane'),
    brand: BRANDS.cinevane.name,
    personId: personId(HOLDER),
    cardId: cardId(HOLDER, 'cinevane'),
    images: [{ url: picture('cinevane-hero') }],
    globalize: { default: 'en', t: {} },
    visible: true,
    name: title,
    title,
    description: 'Doors open half an hour before the film.',
    terms: 'Tickets can be passed on until the film begins.',
    kind: 'ticket',
    state: 'active',
    startTime: iso(start),
    endTime: iso(end),
    checkin: { mode, startTime: iso(Math.min(start, now) - HOUR), endTime: iso(end) },
    venue: {
      name: 'Cinevane Joo Chiat',
      shortAddress: '33 Joo Chiat Walk, Singapore',
      position: seat.length < 3 ? [{ Hall: '3' }, { Row: seat.slice(0, 1) }, { Seat: seat.slice(1) }] : [{ Hall: '3' }],
    },
    fields: admits > 1 ? [{ key: 'admit', label: 'Admit', value: String(admits) }] : [],
    barcode: code,
    barcodeType: 'QRCODE',
    code: { store: code },
    redemption: { limit: admits, remain: admits, channels: [] },
    when: { issued: iso(now - 2 * DAY), ...(!isNews && { notified: iso(now - 2 * DAY) }) },
    // Of several uses one can be given, or all.
    shareModes: admits > 1 ? ['transfer', 'subobject'] : ['transfer'],
    ...more,
  };
}

/** The product's own card has an offer, too. */
const welcome = (now: number): Row => ({
  ...offer({ name: 'First delivery free', description: 'From any shop in the app.', change: () => inApp(1) }, 0, now),
  ...toldLongAgo(now),
  cardId: worldId('card', HOLDER, 'orvik'),
  merchantId: null,
  masterId: worldId('offermaster', ORVIK_ID),
  redemption: { limit: 1, remain: 1, channels: ['orvik'] },
});

export const offerCases = (now: number): WorldRow[] =>
  [
    ...CASES.flatMap((one) => Array.from({ length: one.count ?? 1 }, (_, copy) => offer(one, copy, now))),
    ...EVENTS.flatMap((event) => event.seats.map((seat) => ticket(event, seat, now))),
    welcome(now),
  ].map((row) => ({ owner: personId(HOLDER), row }));
