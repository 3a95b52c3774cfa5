import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Row } from '@/data/records/base/rows';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { createCardMasterRepositoryService } from '../records/cardMasterRepository';
import { createCardRepositoryService } from '../records/cardRepository';
import { givenCard, givenMaster } from '../testing/records';
import { type CardMasterService, createCardMasterService } from './cardMasterService';
import { addDuration } from './qualification';

const inDays = (days: number) => new Date(Date.now() + days * 86_400_000);

let database: Database;
let bus: OrvikEventEmitter;
let service: CardMasterService;

beforeEach(async () => {
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  service = createCardMasterService(createCardMasterRepositoryService(bus), createCardRepositoryService(bus), bus);
});
afterEach(() => service.dispose());

/** What the person may do with the program "m1" under these policies. */
async function qualify(policies: Row | undefined, cards: readonly Row[] = [], more: Row = {}) {
  givenMaster(database, { id: 'm2', name: 'Gold' });
  givenMaster(database, { policies, ...more });
  for (const card of cards) givenCard(database, card);
  return service.getQualified('m1', 'p1');
}

it.each<[string, Row | undefined, number, number | 'any' | 'none']>([
  ['no policies', undefined, 3, 'any'],
  ['one for each person', { perUser: 1, perOrder: 1 }, 1, 'none'],
  ['three for each person, one at a time', { perUser: 3, perOrder: 1 }, 1, 1],
  ['two at a time', { perUser: 0, perOrder: 2 }, 5, 2],
  ['fewer than a person has', { perUser: 1, perOrder: 0 }, 2, 'none'],
])('with %s (%j) and %i cards a person may get %s more', async (_what, policies, held, quantity) => {
  const { qualified, join, reasons } = await qualify(
    policies,
    Array.from({ length: held }, () => ({})),
  );
  expect(qualified ? (join?.quantity ?? 'any') : 'none').toBe(quantity);
  expect(reasons).toEqual(quantity === 'none' ? ['Quantity limit reached'] : []);
});

it('lets no one join who has a card of a program that is ruled out', async () => {
  const result = await qualify(undefined, [{ id: 'gold', masterId: 'm2' }], { excludeCardMasterIds: ['m2'] });
  expect(result).toMatchObject({ qualified: false, reasons: ['Excluded by policy'], excluded: { cardIds: ['gold'] } });
  expect(result).not.toHaveProperty('join');
});

it('renews a card near its end, and says why no new one can be had', async () => {
  const policies = { perUser: 1, perOrder: 1, qualifiers: { renew: { before: 'P-30D', after: 'P30D' } } };
  const cards = [{ id: 'soon', endTime: inDays(10) }, { id: 'later', endTime: inDays(40) }, { id: 'never' }];
  expect(await qualify(policies, cards)).toMatchObject({
    qualified: true,
    renew: { cardIds: ['soon'] },
    reasons: ['Quantity limit reached'],
  });
});

it('trades in registered cards only, and names those that belong together', async () => {
  const qualifiers = { upgrade: { fromMasters: ['m2'] }, join: { relatedMasters: ['m2'] } };
  const announced = jest.fn();
  bus.on(Events.CARDMASTER_QUALIFIED, announced);
  const silver = { id: 'silver', masterId: 'm2' };
  const before = await qualify({ qualifiers }, [silver]);
  expect(before.reasons).toEqual(['No eligible cards for upgrade']);
  const after = await qualify({ qualifiers }, [{ ...silver, when: { registered: inDays(-1) } }]);
  expect(after).toMatchObject({
    upgrade: { cardIds: ['silver'] },
    related: { cards: [{ id: 'silver', masterId: 'm2', cardName: 'Gold' }] },
  });
  expect(announced).toHaveBeenCalledTimes(2);
});

it.each([
  ['P-30D', '2026-02-01T09:00:00'],
  ['P1D', '2026-03-04T09:00:00'],
  ['P1M', '2026-03-03T09:00:00'],
])('moves a day by %s', (duration, expected) => {
  expect(addDuration(new Date('2026-03-03T09:00:00'), duration)).toEqual(new Date(expected));
});

it('says what is wrong with a question', async () => {
  await expect(service.getQualified(' ', 'p1')).rejects.toMatchObject({ message: 'CardMaster ID is required' });
  await expect(service.getQualified('m1', 'p1')).rejects.toMatchObject({ code: 'CARDMASTER_NOT_FOUND' });
});

it.each<[string, Row, [kind?: string, key?: string, kinds?: string[]], boolean]>([
  ['of the kind', { kind: 'reward', key: 'stamps' }, ['reward'], true],
  ['with the key', { kind: 'list', key: 'stamps' }, [undefined, 'stamps'], true],
  ['of another kind', { kind: 'list', key: 'tickets' }, ['reward', 'stamps'], false],
  [
    'for other things',
    { kind: 'offer', key: 'o', param: { kinds: ['ticket'] } },
    ['offer', undefined, ['reward']],
    false,
  ],
  ['for all things', { kind: 'offer', key: 'o' }, ['offer', undefined, ['reward']], true],
])('looks for a widget and finds one %s: %j, %j, %s', (_what, widget, asked, isFound) => {
  expect(service.hasWidget(givenMaster(database, { widgets: [widget] }), ...asked)).toBe(isFound);
});
