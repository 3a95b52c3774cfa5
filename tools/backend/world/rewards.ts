/** Stamp cards: how far people have come with them. */
import { objectsIn } from '@/core/util/objects';
import { partOf, type Row } from '../records';
import { BRANDS, type BrandKey } from './brands';
import { masterId, merchantId } from './cardMasters';
import { DAY, iso, type WorldRow, worldId } from './ids';
import { cardId, type PersonKey, personId } from './people';
import { picture } from './pictures';
import { addStamp, type StampCard, stampCardRow } from './stampCard';

interface Programme extends Pick<StampCard, 'name' | 'spend' | 'levels'> {
  brand: BrandKey;
}

const PROGRAMMES = {
  cups: {
    brand: 'morrowbean',
    name: 'Eight cups',
    spend: 5,
    levels: [
      { name: 'A free cup', stamps: 8, value: 6 },
      { name: 'Cup and cake', stamps: 8, value: 12 },
      { name: 'A bag of beans', stamps: 10, value: 24 },
    ],
  },
  roasts: {
    brand: 'morrowbean',
    name: 'Autumn roasts',
    spend: 18,
    levels: [{ name: 'A tasting for two', stamps: 5, value: 30 }],
  },
  iced: { brand: 'morrowbean', name: 'Iced summer', spend: 5, levels: [{ name: 'A cold brew', stamps: 6, value: 7 }] },
  bowls: { brand: 'umaroku', name: 'Six bowls', spend: 12, levels: [{ name: 'A free bowl', stamps: 6, value: 16 }] },
  seats: {
    brand: 'ostrella',
    name: 'Window seat',
    spend: 8,
    levels: [{ name: 'Afternoon tea', stamps: 5, value: 18 }],
  },
  pots: { brand: 'kettlewren', name: 'Ten pots', spend: 9, levels: [{ name: 'A teapot', stamps: 10, value: 45 }] },
} as const satisfies Record<string, Programme>;

/** Whoever joins gets them. */
const FOR_MEMBERS: ReadonlySet<string> = new Set(['cups', 'bowls']);

interface Plan {
  person: PersonKey;
  programme: keyof typeof PROGRAMMES;
  collected: number;
  /** Days from today. */
  from?: number;
  until?: number;
  /** Vouchers that were used since. */
  used?: number;
  /** The last stamp is news. */
  isNews?: boolean;
}

const PLANS: readonly Plan[] = [
  { person: 'mira', programme: 'cups', collected: 13, used: 1 },
  { person: 'mira', programme: 'roasts', collected: 5 },
  { person: 'mira', programme: 'iced', collected: 4, from: -150, until: -20 },
  { person: 'mira', programme: 'bowls', collected: 5 },
  { person: 'mira', programme: 'seats', collected: 5, used: 1 },
  { person: 'kenji', programme: 'bowls', collected: 1 },
  { person: 'lina', programme: 'cups', collected: 7, isNews: true },
  { person: 'lina', programme: 'roasts', collected: 0 },
  { person: 'lina', programme: 'iced', collected: 0, from: 5, until: 90 },
];

const templateId = (key: keyof typeof PROGRAMMES): string => worldId('rewardmaster', key);

const faceOf = (brand: BrandKey) => ({
  merchantId: merchantId(brand),
  brand: BRANDS[brand].name,
  description: BRANDS[brand].description,
  image: picture(`${brand}-hero`),
  logo: picture(`${brand}-logo`),
});

/** What a brand can be asked for. */
const template = (key: keyof typeof PROGRAMMES): WorldRow => {
  const { brand, ...programme } = PROGRAMMES[key];
  const row = { ...programme, ...faceOf(brand), cardMasterId: masterId(brand) };
  return {
    owner: null,
    row: { ...row, id: templateId(key), _model: 'rewardmaster', days: 180, isForMembers: FOR_MEMBERS.has(key) },
  };
};

/** The person was told of all that happened before today. */
function asKnown(row: Row, isNews: boolean, today: number): Row {
  const stamps = objectsIn(row.transactions);
  const told = stamps.map((stamp, index) =>
    isNews && index === stamps.length - 1 ? stamp : { ...stamp, notifiedAt: stamp.createdAt },
  );
  return { ...row, transactions: told, when: { ...partOf(row, 'when'), viewed: iso(today - DAY) } };
}

function reward(plan: Plan, today: number): WorldRow[] {
  const { person, programme: key, collected, from = -90, until = 180, used = 0, isNews = false } = plan;
  const { brand, ...programme } = PROGRAMMES[key];
  const owner = personId(person);
  const begun = today + from * DAY;
  let card = stampCardRow({
    ...programme,
    ...faceOf(brand),
    id: worldId('reward', person, key),
    masterId: templateId(key),
    personId: owner,
    cardId: cardId(person, brand),
    startsAt: begun,
    endsAt: today + until * DAY,
  });
  const vouchers: Row[] = [];
  for (let stamp = 1; stamp <= collected; stamp += 1) {
    const next = addStamp(card, isNews && stamp === collected ? today : begun + stamp * 5 * DAY);
    card = next.card;
    if (next.voucher) vouchers.push(next.voucher);
  }
  const known = vouchers.map((row, index) => {
    const when = { ...partOf(row, 'when'), notified: iso(today - DAY), viewed: iso(today - DAY) };
    const redeemed = iso(today - 3 * DAY);
    return index < used
      ? {
          ...row,
          state: 'redeemed',
          when: { ...when, redeemed },
          redemption: { ...partOf(row, 'redemption'), remain: 0 },
        }
      : { ...row, when };
  });
  return [asKnown(card, isNews, today), ...known].map((row) => ({ owner, row }));
}

export const rewards = (today: number): WorldRow[] => [
  ...PLANS.flatMap((plan) => reward(plan, today)),
  ...(Object.keys(PROGRAMMES) as Array<keyof typeof PROGRAMMES>).map(template),
];
