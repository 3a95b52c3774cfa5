import type { Offer } from '@/data/records/offers/offer';
import type { Reward } from '@/data/records/rewards/reward';
import { RewardInstance } from '@/data/records/rewards/rewardInstance';
import type { Stored } from '@/platform/database/types';
import { sortRewards } from './sections';
import { layOutStamps } from './stampLayout';
import { parseRewardValue } from './values';
import { voucherFacts } from './vouchers';

it.each([
  ['$5 off', 5],
  ['$ 12.50 voucher', 12.5],
  ['$1,000 voucher', 1000],
  ['1,500元', 1500],
  ['10 Dollars', 10],
  ['Free 30 cups', 30],
  ['Free 5 cups', null],
  ['$0 gift, 50 Reward', null],
  ['Coffee', null],
])('reads the value of “%s”', (name, value) => expect(parseRewardValue(name)).toBe(value));

it.each([
  { count: 10, width: 300, height: 400, rows: [4, 3, 3], size: 69 },
  { count: 5, width: 300, height: 400, rows: [3, 2], size: 76 },
  { count: 10, width: 300, height: 100, rows: [5, 5], size: 46 },
  { count: 60, width: 300, height: 100, rows: Array.from({ length: 10 }, () => 6), size: 43.3 },
  { count: 0, width: 300, height: 400, rows: [], size: 0 },
])('lays out $count stamps on $width × $height', ({ count, width, height, rows, size }) => {
  const layout = layOutStamps(count, { width, height, gap: 8, min: 40, max: 76, preferred: 60 });
  expect({ ...layout, size: Math.round(layout.size * 10) / 10 }).toEqual({ rows, size });
});

const now = new Date();
const day = (days: number): Date => new Date(now.getTime() + days * 86_400_000);

it.each([
  ['active', {}],
  ['active', { state: 'active', when: { redeemed: day(-1) }, redemption: { remain: 2 } }],
  ['active', { state: 'active', redemption: { remain: 0 } }],
  ['redeemed', { state: 'active', when: { redeemed: day(-1) }, redemption: { remain: 0 } }],
  ['redeemed', { state: 'authorized', when: { authorized: day(-1) } }],
  ['redeemed', { state: 'fullyredeemed' }],
  ['redeemed', { state: 'transferred' }],
  ['expired', { state: 'cancelled' }],
  ['expired', { endTime: day(-1) }],
])('calls a voucher %s: %o', (status, offer) => {
  expect(voucherFacts({ state: 'active', endTime: null, ...offer } as Offer, now).status).toBe(status);
});

const level = (stamped: number, count: number, more: object = {}) => ({
  stamps: Array.from({ length: count }, (_, index) => ({ stamped: index < stamped })),
  offerIds: [],
  discount: { kind: 'fixed', value: 5 },
  ...(stamped === count && { completedAt: day(-3) }),
  ...more,
});
const full = (...offerIds: string[]) => level(4, 4, { offerIds });

it.each([
  ['a card at its second level', { levels: [full('active'), level(1, 4)] }, 'keepEarning'],
  ['a full card', { levels: [full('active')] }, 'ready'],
  ['one whose voucher is not on the phone yet', { levels: [full('missing')] }, 'ready'],
  ['one whose voucher is still to come when its time is up', { levels: [full()], endTime: day(-1) }, 'ready'],
  [
    'one that is over, with a voucher that is not',
    { levels: [full('active'), level(1, 4)], endTime: day(-1) },
    'ready',
  ],
  ['one whose voucher was used', { levels: [full('redeemed')] }, 'redeemed'],
  ['one whose only voucher has expired', { levels: [full('expired')] }, 'expired'],
  ['one that was never filled', { levels: [level(1, 4)], endTime: day(-1) }, 'expired'],
  ['one that begins tomorrow', { levels: [level(0, 4)], startTime: day(1) }, 'nowhere'],
])('lists %s', (_, fields, place) => {
  const record = { id: 'r', startTime: null, endTime: null, qualifiers: null, ...fields } as unknown as Stored<Reward>;
  const vouchers = new Map(
    (['active', 'redeemed', 'expired'] as const).map((status) => [status, { status, canOpen: true }]),
  );
  const { keepEarning, ready, history } = sortRewards([new RewardInstance(record)], vouchers, now);
  const places = [keepEarning.length > 0 && 'keepEarning', ready.length > 0 && 'ready', history[0]?.variant];
  expect(places.filter(Boolean)).toEqual(place === 'nowhere' ? [] : [place]);
});
