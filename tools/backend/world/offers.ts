/** What the brands give: vouchers and discounts, and tickets to a film. */

import { partOf } from '../records';
import type { BrandKey } from './brands';
import { BRANDS } from './brands';
import { masterId, merchantId } from './cardMasters';
import { DAY, HOUR, iso, type WorldRow, worldId } from './ids';
import { cardId, type PersonKey, personId } from './people';
import { picture } from './pictures';
import { type Discount, type Translations, voucherRow } from './voucher';

interface OfferPlan {
  brand: BrandKey;
  kind: 'discount' | 'voucher' | 'action' | 'pickup';
  title: string;
  description: string;
  /** Days from today. */
  from: number;
  until: number;
  discount?: Discount;
  translations?: Translations;
  seen?: boolean;
  redeemed?: boolean;
}

const OFFERS: readonly OfferPlan[] = [
  {
    brand: 'morrowbean',
    kind: 'voucher',
    title: 'A cup on us',
    description: 'Any coffee, any size. You have earned it.',
    from: -3,
    until: 11,
    discount: { kind: 'percentage', value: 1 },
    translations: {
      'zh-Hans': { title: '请你喝一杯', description: '任选一款咖啡，大小随意。这是你应得的。' },
      ja: { title: '一杯ごちそうします', description: 'お好きなコーヒーを、お好きなサイズで。' },
      ko: { title: '커피 한 잔 드려요', description: '원하는 커피를 원하는 크기로 고르세요.' },
    },
  },
  {
    brand: 'morrowbean',
    kind: 'discount',
    title: '20% off beans',
    description: 'On every bag of whole beans, also the rare ones.',
    from: -10,
    until: 4,
    discount: { kind: 'percentage', value: 0.2, qualifiers: { entitled: { tags: 'beans' } } },
    seen: true,
  },
  {
    brand: 'umaroku',
    kind: 'discount',
    title: 'S$5 off two bowls',
    description: 'Bring someone who has never had the black garlic.',
    from: -1,
    until: 20,
    discount: { kind: 'fixed', value: 5, qualifiers: { redeem: { subtotalPrice: { $gte: 28 } } } },
  },
  {
    brand: 'fennmark',
    kind: 'discount',
    title: '15% off fruit',
    description: 'All fruit, loose or packed, until Sunday night.',
    from: -2,
    until: 3,
    discount: { kind: 'percentage', value: 0.15 },
    seen: true,
  },
  {
    brand: 'ostrella',
    kind: 'voucher',
    title: 'Birthday slice',
    description: 'Choose any cake from the window.',
    from: 6,
    until: 36,
    discount: { kind: 'percentage', value: 1 },
  },
  {
    brand: 'pagewright',
    kind: 'voucher',
    title: 'S$10 book voucher',
    description: 'For ten books bought. Magazines count as half.',
    from: -30,
    until: 60,
    discount: { kind: 'fixed', value: 10 },
  },
  {
    brand: 'bramblepaw',
    kind: 'pickup',
    title: 'Treat bag to collect',
    description: 'Packed for you at the counter. Ask for the crunchy ones.',
    from: -4,
    until: 9,
  },
  {
    brand: 'aerolune',
    kind: 'action',
    title: 'Lounge for two',
    description: 'One visit with a companion before any flight.',
    from: -60,
    until: 120,
    seen: true,
  },
  {
    brand: 'umaroku',
    kind: 'voucher',
    title: 'Free seasoned egg',
    description: 'With any bowl.',
    from: -25,
    until: 5,
    redeemed: true,
  },
];

const base = (person: PersonKey, brand: BrandKey, name: string) => ({
  _model: 'offer',
  id: worldId('offer', person, brand, name),
  masterId: offerTemplateId(brand, name),
  merchantId: merchantId(brand),
  brand: BRANDS[brand].name,
  personId: personId(person),
  cardId: cardId(person, brand),
  images: [{ url: picture(`${brand}-hero`) }],
  globalize: { default: 'en', t: {} },
  visible: true,
});

/** Can be asked for, but nobody has it from the start. */
const ON_REQUEST: readonly OfferPlan[] = [
  {
    brand: 'kettlewren',
    kind: 'voucher',
    title: 'Second pot',
    description: 'The next pot of the day is on us.',
    from: 0,
    until: 14,
    discount: { kind: 'percentage', value: 1 },
  },
];

export const offerTemplateId = (brand: BrandKey, title: string): string => worldId('offermaster', brand, title);

const template = ({ brand, kind, title, description, from, until, discount }: OfferPlan): WorldRow => ({
  owner: null,
  row: {
    id: offerTemplateId(brand, title),
    _model: 'offermaster',
    cardMasterId: masterId(brand),
    merchantId: merchantId(brand),
    brand: BRANDS[brand].name,
    image: picture(`${brand}-hero`),
    kind,
    title,
    description,
    days: until - from,
    discount,
  },
});

function offer(person: PersonKey, plan: OfferPlan, today: number): WorldRow {
  const { brand, seen, redeemed } = plan;
  const issuedAt = today + Math.min(plan.from, 0) * DAY;
  const row = voucherRow({
    id: worldId('offer', person, brand, plan.title),
    masterId: offerTemplateId(brand, plan.title),
    merchantId: merchantId(brand),
    brand: BRANDS[brand].name,
    personId: personId(person),
    cardId: cardId(person, brand),
    image: picture(`${brand}-hero`),
    kind: plan.kind,
    title: plan.title,
    description: plan.description,
    issuedAt,
    startsAt: today + plan.from * DAY,
    endsAt: today + plan.until * DAY + 24 * HOUR - 1000,
    discount: plan.discount,
    translations: plan.translations,
  });
  const when = {
    ...partOf(row, 'when'),
    notified: iso(issuedAt),
    ...(seen && { viewed: iso(issuedAt) }),
    ...(redeemed && { redeemed: iso(today - 6 * DAY) }),
  };
  const used = { state: 'redeemed', redemption: { ...partOf(row, 'redemption'), remain: 0 } };
  return { owner: personId(person), row: { ...row, when, ...(redeemed && used) } };
}

interface Film {
  title: string;
  /** Days from today, and the hour of the evening there. */
  day: number;
  hour: number;
  seats: readonly string[];
}

const FILMS: readonly Film[] = [
  { title: 'Harbour of Glass', day: 2, hour: 19.5, seats: ['F12', 'F13'] },
  { title: 'The Cartographer’s Cat', day: 9, hour: 21, seats: ['C4'] },
  { title: 'Slow Thunder', day: -12, hour: 20, seats: ['H7'] },
];

/** Halls are in Singapore, eight hours ahead of the world's clock. */
const UTC_OFFSET = 8;

const tickets = (person: PersonKey, film: Film, today: number): WorldRow[] =>
  film.seats.map((seat) => {
    const start = today + film.day * DAY + (film.hour - UTC_OFFSET) * HOUR;
    const past = film.day < 0;
    const code = worldId('ticket', person, film.title, seat).slice(0, 12).toUpperCase();
    const row = {
      ...base(person, 'cinevane', `${film.title} ${seat}`),
      // All seats of a film are sold as one thing.
      masterId: offerTemplateId('cinevane', film.title),
      name: film.title,
      title: film.title,
      description: 'Doors open half an hour before the film.',
      terms: 'Tickets can be passed on until the film begins.',
      kind: 'ticket',
      state: past ? 'redeemed' : 'active',
      startTime: iso(start),
      endTime: iso(start + 2.2 * HOUR),
      checkin: { mode: 'scan', startTime: iso(start - HOUR), endTime: iso(start + 2 * HOUR) },
      venue: {
        name: 'Cinevane Joo Chiat',
        shortAddress: '33 Joo Chiat Walk, Singapore',
        position: [{ Hall: '3' }, { Row: seat[0] }, { Seat: seat.slice(1) }],
      },
      barcode: code,
      barcodeType: 'QRCODE',
      code: { store: code },
      redemption: { limit: 1, remain: past ? 0 : 1, channels: ['store'] },
      when: {
        issued: iso(today - 14 * DAY),
        notified: iso(today - 14 * DAY),
        viewed: iso(today - 14 * DAY),
        ...(past ? { redeemed: iso(start) } : {}),
      },
      options: { groupCheckin: film.seats.length > 1 },
      shareModes: ['transfer'],
    };
    return { owner: personId(person), row };
  });

export const offers = (today: number): WorldRow[] => [
  ...OFFERS.map((plan) => offer('mira', plan, today)),
  ...FILMS.flatMap((film) => tickets('mira', film, today)),
  ...OFFERS.slice(1, 3).map((plan) => offer('kenji', plan, today)),
  ...OFFERS.slice(0, 2).map((plan) => offer('noor', plan, today)),
  ...FILMS.slice(0, 1).flatMap((film) => tickets('noor', film, today)),
  ...[...OFFERS, ...ON_REQUEST].map(template),
];
