import { act, renderHook } from '@testing-library/react-native';
import { givenCard, givenMaster } from '@/cards/testing/records';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { surroundings } from '@/shared/ui/testing/draw';
import { useWalletCards } from './useWalletCards';

const NOBODY: ReadonlySet<string> = new Set();
const day = (number: number) => new Date(Date.UTC(2026, 0, number));

beforeEach(async () => {
  await globalI18nManager.init();
  setPartyServices({ cardMasterRepository: { findByCategorySlugs: () => [] } } as unknown as PartyServices);
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
});
afterEach(() => {
  jest.useRealTimers();
  clearPartyServices();
});

it('starts a large wallet with its first cards, which then stay as they are', async () => {
  const database = await openTestDatabase();
  for (let brand = 0; brand < 20; brand += 1) givenMaster(database, { id: `m${brand}`, tags: { category: ['food'] } });
  for (let index = 0; index < 100; index += 1) {
    givenCard(database, {
      id: `card-${(index * 37) % 100}`,
      masterId: `m${index % 20}`,
      displayName: `Guest ${index}`,
      // Several came on the same day, some were used since, and two old ones are pinned.
      createdAt: day(Math.floor(index / 8)),
      _lastUsed: index % 9 === 4 ? day(index % 14) : null,
      tags: { user: index === 3 || index === 50 ? [`top:${index}`] : [] },
    });
  }
  const drawings: Array<{ rows: unknown[]; cardCount: number; hasCategories: boolean }> = [];
  renderHook(
    () => {
      const { cards, badgeOf, cardCount, hasCategories } = useWalletCards('', NOBODY);
      drawings.push({ rows: cards.map((card) => [card, badgeOf(card.id)]), cardCount, hasCategories });
    },
    { wrapper: surroundings({ database }) },
  );
  const [first] = drawings;
  await act(async () => void (await jest.advanceTimersByTimeAsync(1000)));
  const last = drawings.at(-1);

  expect(first?.rows).toHaveLength(12);
  expect(last?.rows).toHaveLength(100);
  expect(last).toEqual({ ...first, rows: last?.rows });
  expect(last?.rows.slice(0, 12)).toEqual(first?.rows);
});

it('keeps its rows in their places until all who hold them have let go', async () => {
  const database = await openTestDatabase();
  givenMaster(database, { id: 'm1' });
  givenCard(database, { id: 'ann', createdAt: day(1) });
  const { result } = renderHook(() => useWalletCards('', NOBODY), { wrapper: surroundings({ database }) });
  const ids = () => result.current.cards.map(({ id }) => id);
  act(() => {
    result.current.hold('landing');
    result.current.hold('touch');
  });
  act(() => void givenCard(database, { id: 'amy', createdAt: day(2) }));
  act(() => result.current.release('landing'));
  expect(ids()).toEqual(['ann']);
  act(() => result.current.release('touch'));
  expect(ids()).toEqual(['amy', 'ann']);
});

it('tells cards of one brand apart by the same signs, whichever was used last or is searched for', async () => {
  const database = await openTestDatabase();
  givenMaster(database, { id: 'm1' });
  givenCard(database, { id: 'ann', displayName: 'Ann Lee', createdAt: day(2) });
  givenCard(database, { id: 'amy', displayName: 'Amy Lim', createdAt: day(1), _lastUsed: day(3) });
  const { result, rerender } = renderHook((text: string) => useWalletCards(text, NOBODY), {
    wrapper: surroundings({ database }),
    initialProps: '',
  });
  const signs = () => result.current.cards.map(({ id }) => [id, result.current.badgeOf(id).label]);
  expect(signs()).toEqual([
    ['amy', '2'],
    ['ann', '1'],
  ]);
  rerender('amy');
  expect(signs()).toEqual([['amy', '2']]);
});
