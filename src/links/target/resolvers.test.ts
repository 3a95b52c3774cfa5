import { givenCard } from '@/cards/testing/records';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { createResolvers } from './resolvers';

const at = (minute: number) => new Date(Date.UTC(2026, 0, 1, 0, minute));

it('finds what lies on a card or is of a program, the best first', async () => {
  const database = await openTestDatabase();
  givenCard(database, { id: 'c1', state: 'pending' });
  givenCard(database, { id: 'c2', state: 'active' });
  givenCard(database, { id: 'c3', state: 'active', hiddenAt: at(0) });
  const owned = { masterId: 'm1', cardId: 'c1', personId: 'p1', createdAt: at(0) };
  database.write(() => {
    const give = (type: string, id: string, more: object) => database.create(type, { id, ...owned, ...more });
    give('Offer', 'used', { state: 'redeemed', when: { issued: at(1) } });
    give('Offer', 'old', { state: 'active', when: { issued: at(2) } });
    give('Offer', 'ticket', { state: 'active', kind: 'ticket', when: { issued: at(3) } });
    give('Offer', 'gone', { state: 'active', deletedAt: at(4) });
    give('Reward', 'stamps', { state: 'active', levels: [{}] });
    give('Message', 'first', { templateId: 'letter-1', when: { sent: at(1) } });
    give('Message', 'second', { templateId: 'letter-2', when: { sent: at(2) } });
    database.create('Place', { id: 'shop', createdAt: at(0) });
    database.create('PlaceList', { id: 'l1', masterIds: ['m1'], ids: ['shop'], createdAt: at(0), modifiedAt: at(0) });
  });
  const { card, offer, ticket, reward, message, place } = createResolvers(database);
  const found = {
    cards: card.findByMasterId('m1'),
    offers: offer.findByMasterId('m1'),
    offersOnCard: offer.findByCardId('c1'),
    tickets: ticket.findByMasterId('m1'),
    ticketsOnCard: ticket.findByCardId('c1'),
    rewards: reward.findByMasterId('m1'),
    rewardsOnCard: reward.findByCardId('c1'),
    letters: message.findByCardId('c1'),
    shared: message.findByTemplateId('-1'),
    places: place.findByMasterId('m1'),
  };
  const ids = Object.entries(found).map(([name, facts]) => [name, facts.map(({ id }) => id)]);
  expect(Object.fromEntries(ids)).toEqual({
    cards: ['c2', 'c1'],
    offers: ['old', 'ticket', 'used'],
    offersOnCard: ['ticket', 'old'],
    tickets: ['ticket'],
    ticketsOnCard: ['ticket'],
    rewards: ['stamps'],
    rewardsOnCard: ['stamps'],
    letters: ['second', 'first'],
    shared: ['first'],
    places: ['shop'],
  });
});
