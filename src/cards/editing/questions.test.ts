import { globalI18nManager } from '@/core/i18n/manager';
import { type Card, CardState } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { confirmDeletion } from './questions';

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
