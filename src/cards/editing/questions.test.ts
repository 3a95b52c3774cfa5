import { globalI18nManager } from '@/core/i18n/manager';
import { type Card, CardState } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { isOccupied } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { confirmDecline, confirmDeletion } from './questions';

jest.mock('@/shared/ui/overlays/showSystemDialog', () => ({ showSystemDialog: jest.fn(async () => 1) }));

beforeAll(() => globalI18nManager.init());

it.each([
  { what: 'with money', state: CardState.ACTIVE, balance: 36.5, isNamed: true },
  { what: 'that is empty', state: CardState.ACTIVE, balance: 0, isNamed: false },
  { what: 'whose money a friend has by now', state: CardState.TRANSFERRED, balance: 36.5, isNamed: false },
])('says what is lost with a card $what', async ({ state, balance, isNamed }) => {
  const card = { id: 'c1', state, storedValue: { balance, currency: { code: 'SGD' } } } as unknown as Card;
  await confirmDeletion(card, { id: 'm1' } as CardMaster);
  const [asked] = jest.mocked(showSystemDialog).mock.lastCall ?? [];
  expect(asked?.message?.includes('S$36.50')).toBe(isNamed);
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
