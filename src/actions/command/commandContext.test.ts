import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import type { SpotSession } from '@/location/spots/types';
import { resolveContextWithRendering } from '../service/placement';
import { openWallet, PERSON_ID, type TestWallet } from '../testing/wallet';
import {
  extractContextRequirements,
  getAppContext,
  resolveContext,
  resolveMinimalContext,
  resolvePersonId,
  scopeMethodsToCardMasters,
  validateSpotContext,
} from './commandContext';

let wallet: TestWallet;
beforeEach(async () => {
  wallet = await openWallet();
  for (const id of ['cafe', 'zoo']) wallet.addMaster(id);
});

const at = (placeId: string) => ({ spot: { id: placeId, placeId } }) as unknown as SpotSession;
const hourAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000);

it.each<[PlainObject, PlainObject]>([
  [{ requires: { cardMasterIds: ['A'] } }, { cardMasterIds: ['A'], cardRequired: true, contextRequired: false }],
  [
    { cardMasterIds: ['A'], cardRequired: false },
    { cardRequired: false, permissionsRequired: [] },
  ],
  [
    { cardMasterIds: null, contextRequired: null },
    { cardMasterIds: [], cardRequired: false, contextRequired: null },
  ],
])('reads what %j needs', (data, needs) => expect(extractContextRequirements(data)).toMatchObject(needs));

describe('a look at what a command would run against', () => {
  const look = (data: PlainObject, given = {}) => resolveContext({ data }, wallet.services, given);

  it.each([
    { name: 'the newest card of the programs', data: { cardMasterIds: ['cafe', 'zoo'] }, card: 'new', master: 'zoo' },
    { name: 'the card that is named', data: { cardMasterIds: ['zoo'] }, id: 'old', card: 'old', master: 'cafe' },
    { name: "a merchant's first program", data: { merchantId: 'm' }, card: undefined, master: 'zoo' },
    { name: 'nothing', data: {}, card: undefined, master: undefined },
  ])('finds $name', async ({ data, id, card, master }) => {
    wallet.services.merchantRepository.findById = async () => ({ cardMasterIds: ['zoo'] }) as never;
    wallet.addCard('old', 'cafe', { createdAt: hourAgo(2) });
    wallet.addCard('new', 'zoo', { createdAt: hourAgo(1) });
    const { contextData, success } = await look(data, { card: { id } });
    expect(success).toBe(true);
    expect([contextData.card?.id, contextData.cardMaster?.id, contextData.person?.id]).toEqual([
      card,
      master,
      PERSON_ID,
    ]);
  });

  it('leaves a hidden card hidden', async () => {
    wallet.addCard('c1', 'cafe', { hiddenAt: new Date() });
    const outcome = await look({ cardMasterIds: ['cafe'] });
    expect(outcome).toMatchObject({ contextData: { card: { id: 'c1' } }, warnings: [expect.stringContaining('c1')] });
    expect((await wallet.services.cardRepository.findById('c1'))?.hiddenAt).toBeTruthy();
    expect(wallet.heard(Events.CARD_RESTORED)).toEqual([]);
  });

  it('prefers where the person works to where they are checked in', async () => {
    wallet.addCard('c1', 'cafe');
    const { spotSessionManager, placeRepository } = wallet.services;
    spotSessionManager.getActiveSession = async () => at('table');
    placeRepository.findByMachineId = async (id) => wallet.addPlace(`place of ${id}`);
    const data = { cardMasterIds: ['cafe'], machineId: 'm1' };
    expect(await look(data)).toMatchObject({ contextData: { spot: { id: 'table' }, place: { id: 'place of m1' } } });
    spotSessionManager.getShiftSession = () => at('till');
    expect(await look({ ...data, machineId: '' })).toMatchObject({ contextData: { spot: { id: 'till' } } });
  });

  it('tells a link nothing of the person', async () => {
    const fill = (text: string) =>
      resolveContextWithRendering({ data: { text }, context: { asker: { open: 'link' } } }, wallet.services);
    for (const text of ['{{person.id}}', '{{person.phoneList}}'])
      expect((await fill(text)).renderedData.text).toBe(text);
  });

  it('answers why it came to nothing', async () => {
    const fail = async () => {
      throw new Error('No database');
    };
    wallet.services.cardMasterService.findById = fail;
    const data = { cardMasterIds: ['cafe'] };
    expect(await look(data)).toMatchObject({ error: 'Context resolution failed: No database' });
    wallet.services.cardRepository.findByMasterIds = fail;
    const error = 'Card resolution failed: No database';
    expect(await look(data)).toMatchObject({ success: false, error });
    const rendering = resolveContextWithRendering({ data }, wallet.services);
    await expect(rendering).rejects.toMatchObject({
      code: 'action_failed',
      message: 'Context resolution failed: No database',
    });
  });
});

it('tells the time of the phone, and the day in UTC', () => {
  const sunday = new Date(2027, 0, 3, 9, 5);
  const { time, date } = getAppContext(sunday);
  expect(time).toMatchObject({ current: '0905', hour: 9, minute: 5, timestamp: sunday.getTime() });
  expect(date).toMatchObject({ year: 2027, month: 1, day: 3, dayOfWeek: 7, isWeekend: true, isWeekday: false });
  expect(date.current).toBe(sunday.toISOString().slice(0, 10));
});

it('takes a card that cannot be read for none', async () => {
  wallet.addCard('c1', 'cafe');
  const { services } = wallet;
  const find = (cardId: string) => resolveMinimalContext({ data: { cardId } }, services);
  expect(await find('c1')).toMatchObject({ card: { id: 'c1' }, person: { id: PERSON_ID } });
  expect(await resolvePersonId('', undefined, 'c1', services)).toBe(PERSON_ID);
  expect(await resolvePersonId(undefined, undefined, undefined, services)).toBe('');
  services.cardRepository.findById = () => Promise.reject(new Error('No database'));
  expect((await find('c1')).card).toBeUndefined();
});

it.each([
  { where: 'with the card', card: { id: 'c1' }, masterIds: [], isThere: true },
  { where: 'with another card', card: { id: 'c2' }, masterIds: ['cafe'], isThere: false },
  { where: 'with a card of the program', card: undefined, masterIds: ['cafe'], isThere: true },
  { where: 'anywhere, when nothing is named', card: undefined, masterIds: [], isThere: false },
])('knows whether the person is checked in $where', async ({ card, masterIds, isThere }) => {
  wallet.addCard('c1', 'cafe');
  wallet.services.spotSessionManager.getActiveSession = async (id) => (id === 'c1' ? at('table') : undefined);
  expect(await validateSpotContext(masterIds, card, wallet.services)).toBe(isThere);
});

it('puts the balances of the programs first, in their order, the fullest before the others', async () => {
  for (const [id, masterId, balance] of [
    ['b10', 'B', 10],
    ['a5', 'A', 5],
    ['a20', 'A', 20],
    ['c1', 'C', 1],
  ] as const) {
    wallet.addCard(id, masterId, { storedValue: { balance } });
  }
  const balance = (cardId: string) => ({ type: 'storedvalue', cardId });
  const bank = { type: 'card' };
  const methods = [balance('b10'), balance('a5'), bank, balance('a20'), balance('c1'), balance('gone')];
  const { scoped, aggregated } = await scopeMethodsToCardMasters(methods, ['A', 'B'], wallet.services);
  expect(scoped).toEqual([balance('a20'), balance('a5'), balance('b10'), bank]);
  expect(aggregated).toEqual([balance('c1'), balance('gone')]);
  expect(await scopeMethodsToCardMasters(methods, [], wallet.services)).toEqual({ scoped: methods, aggregated: [] });
});
