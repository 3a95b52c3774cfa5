import { givenCard, givenMaster } from '@/cards/testing/records';
import { CardState } from '@/data/records/cards/card';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { findTransfer } from './transfer';

const sharing = (id: string, day: number, more: object = {}) => ({
  id,
  sourceType: 'card',
  sourceId: 'c1',
  mode: 'transfer',
  recipient: { mobile: '', name: id },
  when: {},
  createdAt: new Date(2026, 0, day),
  ...more,
});

it.each([
  { why: 'an older invitation', others: [sharing('invited', 1, { mode: 'invite' })], found: 'gift' },
  { why: 'a later invitation', others: [sharing('invited', 9, { mode: 'invite' })], found: 'gift' },
  { why: 'a gift taken back later', others: [sharing('back', 9, { when: { cancelled: new Date() } })], found: 'gift' },
  { why: 'a gift that was declined', others: [sharing('no', 9, { when: { declined: new Date() } })], found: 'gift' },
  { why: 'a newer gift', others: [sharing('newer', 9)], found: 'newer' },
])('finds who gets the card beside $why', async ({ others, found }) => {
  const database = await openTestDatabase();
  givenMaster(database);
  const card = givenCard(database, { state: CardState.TRANSFERRING, sharings: [...others, sharing('gift', 5)] });
  expect(findTransfer(card)?.recipient?.name).toBe(found);
});
