import { globalI18nManager } from '@/core/i18n/manager';
import { type Card, CardState } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { OfferModel } from '@/data/records/offers/offer';
import { isOccupied } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { confirmDecline, confirmDeletion } from './questions';

jest.mock('@/shared/ui/overlays/showSystemDialog', () => ({ showSystemDialog: jest.fn(async () => 1) }));

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  const database = await openTestDatabase();
  const offer = { masterId: 'o', personId: 'p', cardId: 'cinema', state: 'active', code: {}, when: {}, redemption: {} };
  const give = (more: object) =>
    database.write(() => OfferModel.create(database, { ...offer, globalize: {}, ...more }));
  for (const kind of ['ticket', 'ticket', 'voucher', 'discount']) give({ kind });
  give({ kind: 'ticket', endTime: new Date(0) });
  give({ kind: 'ticket', cardId: 'another' });
});

const money = { storedValue: { balance: 36.5, currency: { code: 'SGD' } } };
const time = { endTime: new Date(Date.now() + 9e8) };

it.each<{ what: string; card: object; isManaged?: boolean; said: readonly RegExp[] }>([
  { what: 'with money', card: money, said: [/S\$36\.50/] },
  { what: 'that is empty', card: { storedValue: { balance: 0 } }, said: [/leaves your wallet/] },
  { what: 'that a friend has by now', card: { ...money, ...time, state: 'transferred' }, said: [/leaves your wallet/] },
  { what: 'that is paid for', card: time, said: [/leaves your wallet/, /valid until/] },
  { what: 'that people have made up', card: time, isManaged: false, said: [/leaves your wallet/] },
  {
    what: 'with tickets and a voucher',
    card: { id: 'cinema' },
    said: [/leaves your wallet/, /^2 tickets/, /^1 voucher goes/],
  },
])('says what is lost with a card $what', async ({ card, isManaged = true, said }) => {
  const given = { id: 'c1', state: CardState.ACTIVE, endTime: null, ...card } as unknown as Card;
  await confirmDeletion(given, { id: 'm1', features: { managed: isManaged } } as CardMaster);
  const [asked] = jest.mocked(showSystemDialog).mock.lastCall ?? [];
  expect(asked?.message?.split('\n')).toEqual(said.map((line) => expect.stringMatching(line)));
});

it.each([
  {
    what: 'money on it',
    card: { storedValue: { balance: 20, currency: { code: 'SGD' } } },
    said: /S\$20.*\n.*get it back/,
  },
  { what: 'time on it', card: { endTime: new Date(Date.now() + 9e8) }, said: /valid until/ },
  {
    what: 'a friend behind it',
    card: { storedValue: { balance: 20 }, sharer: { name: 'Lina', mode: 'transfer' } },
    said: /back to Lina/,
  },
  { what: 'nothing to lose', card: { storedValue: { balance: 0 } }, said: undefined },
])('asks before a card with $what is declined', async ({ card, said }) => {
  jest.mocked(showSystemDialog).mockClear().mockResolvedValueOnce(0);
  const isDeclined = await confirmDecline({ endTime: null, ...card } as unknown as Card, { id: 'm1' } as CardMaster);
  const [[asked] = []] = jest.mocked(showSystemDialog).mock.calls;
  expect([isDeclined, asked?.message]).toEqual([!said, said ? expect.stringMatching(said) : undefined]);
});

it('keeps links away until the person has answered: another card would lie under the question', async () => {
  const isBusy = () => isOccupied(store.getState(), []);
  let wasBusy = false;
  jest.mocked(showSystemDialog).mockReset();
  jest.mocked(showSystemDialog).mockImplementationOnce(async () => {
    wasBusy = isBusy();
    return 0;
  });
  const isWanted = await confirmDeletion({ id: 'c1' } as Card, { id: 'm1' } as CardMaster);
  expect([isWanted, wasBusy, isBusy()]).toEqual([false, true, false]);
});
