import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Row } from '@/data/records/base/rows';
import { CardState } from '@/data/records/cards/card';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { givenCard } from '../testing/records';
import { type CardRepositoryService, createCardRepositoryService } from './cardRepository';
import type { CardOperation } from './cardRules';

const DAY = 86_400_000;
const daysAgo = (days: number) => new Date(Date.now() - days * DAY);

let database: Database;
let cards: CardRepositoryService;
let published: string[];

beforeEach(async () => {
  database = await openTestDatabase();
  const bus = new OrvikEventEmitter();
  cards = createCardRepositoryService(bus);
  published = [];
  const events = [Events.CARD_UPDATED, Events.CARD_STATE_CHANGED, Events.CARD_ACTIVATED, Events.CARD_SUSPENDED];
  for (const event of events) bus.on(event, () => published.push(event));
});

const given = (data: Row) => givenCard(database, { id: 'c1', ...data });

it.each<[CardState, CardState[]]>([
  ['pending', ['active', 'expired', 'cancelled']],
  ['active', ['expired', 'cancelled', 'transferring']],
  ['expired', ['cancelled']],
  ['transferring', ['cancelled', 'transferred']],
  ['revoked', []],
])('lets a card that is %s become %j', async (state, next) => {
  given({ state });
  const results = await Promise.all(
    Object.values(CardState).map(async (target) => {
      const { isValid } = await cards.validateStateTransition('c1', target);
      return isValid ? target : [];
    }),
  );
  expect(results.flat().sort()).toEqual(next.sort());
});

it('activates a card that waits, and tells each step', async () => {
  const card = given({ state: 'pending' });
  const activatedAt = daysAgo(1);
  await cards.activateCard('c1', { activatedAt });
  expect([card.state, card.activeTime]).toEqual(['active', activatedAt]);
  expect(published).toEqual(['card.updated', 'card.state.changed', 'card.updated', 'card.activated']);
  await expect(cards.activateCard('c1')).rejects.toMatchObject({
    code: 'CARD_ACTIVATION_FAILED',
    message: 'Cannot activate card in active state',
  });
});

it('cancels a card that is suspended, and refuses what the state forbids', async () => {
  const card = given({});
  await cards.suspendCard('c1', 'lost');
  expect(card.state).toBe('cancelled');
  await expect(cards.transitionCardState('c1', 'active')).rejects.toMatchObject({
    code: 'INVALID_STATE_TRANSITION',
    message: 'Invalid state transition: Invalid transition from cancelled to active',
  });
  await expect(cards.suspendCard('none')).rejects.toMatchObject({ code: 'CARD_NOT_FOUND' });
});

it.each<[string, Row, CardOperation, string[]]>([
  ['a readable code', { barcode: '4006381333931', barcodeType: 'EAN13' }, 'transaction', []],
  ['a code that is too short', { barcode: '12345', barcodeType: 'EAN13' }, 'transaction', ['INVALID_BARCODE']],
  ['an end in the past', { endTime: daysAgo(1) }, 'transaction', ['CARD_EXPIRED']],
  ['a state that allows nothing', { state: 'expired' }, 'update', ['OPERATION_NOT_ALLOWED']],
])('judges an operation on a card with %s', async (_what, card, operation, codes) => {
  given(card);
  const { errors } = await cards.validateCardOperation('c1', operation);
  expect(errors.map(({ code }) => code)).toEqual(codes);
  expect(await cards.checkCardEligibility('c1', { operation })).toBe(codes.length === 0);
});

it('counts the days of use, and takes no transaction on a card that waits', async () => {
  given({ activeTime: daysAgo(3.5) });
  expect(await cards.calculateCardMetrics('c1')).toMatchObject({ activeDays: 3, engagementScore: 6 });
  const transaction = { amount: 5, currency: 'SGD' };
  expect(await cards.processCardTransaction('c1', transaction)).toMatchObject({ success: true, ...transaction });
  given({ state: 'pending' });
  expect(await cards.processCardTransaction('c1', transaction)).toMatchObject({ success: false });
});
