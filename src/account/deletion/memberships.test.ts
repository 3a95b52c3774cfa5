import { startTestAccount } from '@/account/testing/testAccount';
import { clearRealmInstance, getRealmInstance } from '@/data/database/handle';
import { type Card, CardState } from '@/data/records/cards/card';
import { readMemberships } from './memberships';

it('lets nobody leave over memberships that count, nor over some that can’t be read', async () => {
  const { database } = await startTestAccount('priya');
  const { active, others } = readMemberships();
  expect(active.map(({ name }) => name)).toContain('Morrowbean Circle');
  const [first] = active;
  const state = (next: CardState) =>
    database.write(() => {
      const card = getRealmInstance().objectForPrimaryKey<Card>('Card', first?.id ?? '');
      if (card) card.state = next;
    });
  state(CardState.TRANSFERRED);
  expect(readMemberships()).toEqual({ active: active.slice(1), others });
  state(CardState.CANCELLED);
  expect(readMemberships().others).toHaveLength(others.length + 1);
  clearRealmInstance();
  expect(readMemberships).toThrow();
});

it('counts no gift that the person hasn’t accepted', async () => {
  await startTestAccount('noor');
  const { active, others } = readMemberships();
  const isThere = (cards: typeof active) => cards.some(({ name }) => name === 'Pixelyard Gift Card');
  expect([isThere(active), isThere(others)]).toEqual([false, true]);
});

it.each(['sora', 'xiaoming'] as const)('lets %s go, who has no brand’s card', async (who) => {
  await startTestAccount(who);
  expect(readMemberships()).toEqual({ active: [], others: [] });
});
