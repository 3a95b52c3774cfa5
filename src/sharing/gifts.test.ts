import type { Sharing } from '@/data/records/person/sharing';
import { findTransfer } from './gifts';

const sharing = (id: string, day: number, more: object = {}): Sharing =>
  ({ id, mode: 'transfer', when: {}, createdAt: new Date(2026, 0, day), ...more }) as Sharing;

it.each([
  { why: 'an older invitation', others: [sharing('invited', 1, { mode: 'invite' })], found: 'gift' },
  { why: 'a later invitation', others: [sharing('invited', 9, { mode: 'invite' })], found: 'gift' },
  { why: 'a gift taken back later', others: [sharing('back', 9, { when: { cancelled: new Date() } })], found: 'gift' },
  { why: 'a gift that was declined', others: [sharing('no', 9, { when: { declined: new Date() } })], found: 'gift' },
  { why: 'a newer gift', others: [sharing('newer', 9)], found: 'newer' },
])('finds who gets the card beside $why', ({ others, found }) => {
  expect(findTransfer([...others, sharing('gift', 5)])?.id).toBe(found);
});
