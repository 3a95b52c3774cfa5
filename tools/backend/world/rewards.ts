/** Stamp cards: how far each one is, and what its levels give. */
import { BRANDS, type BrandKey } from './brands';
import { merchantId } from './cardMasters';
import { DAY, iso, type WorldRow, worldId } from './ids';
import { cardId, type PersonKey, personId } from './people';
import { picture } from './pictures';

interface Plan {
  person: PersonKey;
  brand: BrandKey;
  name: string;
  spend: number;
  levels: readonly { name: string; stamps: number; value: number }[];
  collected: number;
}

const PLANS: readonly Plan[] = [
  {
    person: 'mira',
    brand: 'morrowbean',
    name: 'Eight cups',
    spend: 5,
    levels: [
      { name: 'A free cup', stamps: 8, value: 6 },
      { name: 'Cup and cake', stamps: 8, value: 12 },
      { name: 'A bag of beans', stamps: 10, value: 24 },
    ],
    collected: 13,
  },
  {
    person: 'mira',
    brand: 'umaroku',
    name: 'Six bowls',
    spend: 12,
    levels: [{ name: 'A free bowl', stamps: 6, value: 16 }],
    collected: 4,
  },
  {
    person: 'mira',
    brand: 'ostrella',
    name: 'Window seat',
    spend: 8,
    levels: [{ name: 'Afternoon tea', stamps: 5, value: 18 }],
    collected: 5,
  },
  {
    person: 'kenji',
    brand: 'umaroku',
    name: 'Six bowls',
    spend: 12,
    levels: [{ name: 'A free bowl', stamps: 6, value: 16 }],
    collected: 1,
  },
];

function reward(plan: Plan, today: number): WorldRow {
  const owner = personId(plan.person);
  const begun = today - 90 * DAY;
  let left = plan.collected;
  let given = 0;
  const levels = plan.levels.map((level, index) => {
    const stamped = Math.min(left, level.stamps);
    left -= stamped;
    const stamps = Array.from({ length: level.stamps }, (_, stamp) => {
      if (stamp >= stamped) return { stamped: false };
      given += 1;
      return { stamped: true, issuedAt: iso(begun + given * 5 * DAY) };
    });
    const done = stamped === level.stamps;
    return {
      name: level.name,
      level: index + 1,
      description: `${level.stamps} stamps`,
      terms: `One stamp for every S$${plan.spend} spent.`,
      stamps,
      images: [{ url: picture(`${plan.brand}-hero`) }],
      imageNdx: 0,
      discount: { name: level.name, kind: 'fixed', value: level.value, endTime: iso(today + 120 * DAY) },
      offerIds: [],
      ...(done ? { completedAt: iso(begun + given * 5 * DAY) } : {}),
    };
  });
  const row = {
    id: worldId('reward', plan.person, plan.brand),
    _model: 'reward',
    masterId: worldId('rewardmaster', plan.brand),
    merchantId: merchantId(plan.brand),
    personId: owner,
    cardId: cardId(plan.person, plan.brand),
    name: plan.name,
    description: BRANDS[plan.brand].description,
    brand: BRANDS[plan.brand].name,
    startTime: iso(begun),
    endTime: iso(today + 180 * DAY),
    logoImage: { url: picture(`${plan.brand}-logo`) },
    levels,
    transactions: levels.flatMap((level) =>
      level.stamps.flatMap((stamp, index) =>
        stamp.stamped
          ? [
              {
                id: worldId('stamp', plan.person, plan.brand, String(level.level), String(index)),
                type: 'issue',
                quantity: 1,
                level: level.level - 1,
                createdAt: stamp.issuedAt,
                notifiedAt: stamp.issuedAt,
              },
            ]
          : [],
      ),
    ),
    options: { sharable: false },
    channels: ['store', 'orvik'],
    state: 'active',
    globalize: { default: 'en', t: {} },
    when: { issued: iso(begun), received: iso(begun) },
    qualifiers: { issuestamps: { totalPrice: { $gte: plan.spend } } },
    visible: true,
  };
  return { owner, row };
}

export const rewards = (today: number): WorldRow[] => PLANS.map((plan) => reward(plan, today));
