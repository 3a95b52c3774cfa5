import type { Card } from '@/data/records/cards/card';
import { WidgetHostingContextFactory } from './hostingContexts';

const cardOf = (id: string, masterId: string, more: Partial<Card> = {}) =>
  ({ id, masterId, personId: 'anna', deletedAt: null, hiddenAt: null, ...more }) as Card;
const cards = [cardOf('a', 'tea'), cardOf('b', 'tea', { deletedAt: new Date(0) }), cardOf('c', 'ramen')];
const factory = new WidgetHostingContextFactory({
  findById: async (id) => cards.find((card) => card.id === id) ?? null,
  findByPersonId: async (personId) => cards.filter((card) => card.personId === personId),
});

it.each([
  { level: 'app', scopeId: 'ignored', merchantIds: ['tea', 'ramen'], cardIds: ['a', 'b', 'c'], filters: {} },
  { level: 'merchant', scopeId: 'tea', merchantIds: ['tea'], cardIds: ['a'], filters: { masterId: 'tea' } },
  { level: 'card', scopeId: 'c', merchantIds: ['ramen'], cardIds: ['c'], filters: { cardId: 'c' } },
] as const)('speaks at the level $level of $cardIds', async ({ level, scopeId, ...dataScope }) => {
  expect(await factory.createContext(level, 'anna', scopeId)).toMatchObject({ level, userId: 'anna', dataScope });
});

it("tells nobody of another person's card", async () => {
  await expect(factory.createContext('card', 'ben', 'a')).rejects.toThrow('Card a not found or not owned by user');
  await expect(factory.createContext('merchant', 'anna')).rejects.toThrow('Master ID required');
});
