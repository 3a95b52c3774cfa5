import type { Row } from '@/data/records/base/rows';
import type { Offer } from '@/data/records/offers/offer';
import type { Reward } from '@/data/records/rewards/reward';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { countCardBadges } from './cardBadges';

const NOW = Date.parse('2030-01-01');
const [now, before, after] = [NOW, NOW - 1, NOW + 1].map((time) => new Date(time));

async function totalOf(type: 'Offer' | 'Reward', data: Row) {
  const database = await openTestDatabase();
  const owner = { cardId: 'c', masterId: 'm', personId: 'p', createdAt: before, modifiedAt: before };
  database.write(() => database.create(type, { id: 'r', ...owner, ...data }, 'modified'));
  const none = { offers: [], rewards: [], messages: [], widgetData: [] };
  const records =
    type === 'Offer'
      ? { ...none, offers: database.objects<Offer>('Offer') }
      : { ...none, rewards: database.objects<Reward>('Reward') };
  return countCardBadges(['c'], records, NOW).get('c')?.total;
}

it.each([
  { type: 'Offer', data: { state: 'active', endTime: now, when: {} }, valid: 1, unread: 1, why: 'in its last moment' },
  { type: 'Offer', data: { state: 'pending', startTime: after, when: {} }, valid: 0, unread: 0, why: 'still to come' },
  { type: 'Offer', data: { state: 'active', visible: false, when: {} }, valid: 0, unread: 0, why: 'that is hidden' },
  { type: 'Offer', data: { state: 'active', deletedAt: before, when: {} }, valid: 0, unread: 0, why: 'deleted' },
  { type: 'Offer', data: { state: 'active', when: { viewed: before } }, valid: 1, unread: 0, why: 'seen' },
  { type: 'Offer', data: { state: 'active', cardId: 'x', when: {} }, valid: 0, unread: 0, why: "another card's" },
  {
    type: 'Reward',
    data: { state: 'active', levels: [{}], endTime: now },
    valid: 1,
    unread: 1,
    why: 'in its last moment',
  },
  { type: 'Reward', data: { state: 'active', levels: [{}] }, valid: 1, unread: 1, why: 'running' },
] as const)('counts $valid to use and $unread new for an item $why ($type)', async ({ type, data, valid, unread }) => {
  expect(await totalOf(type, data)).toEqual({ valid, unread });
});
