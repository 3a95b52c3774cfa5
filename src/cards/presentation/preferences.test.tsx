import { act, renderHook } from '@testing-library/react-native';
import { givenCard, givenMaster } from '@/cards/testing/records';
import { globalI18nManager } from '@/core/i18n/manager';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { surroundings } from '@/shared/ui/testing/draw';
import { getCurrentViewMode, useCardViewModePersistence } from './useCardViewModePersistence';
import { useTopCategory } from './useTopCategory';

let database: Database;

beforeEach(async () => {
  await globalI18nManager.init();
  database = await openTestDatabase();
});

it('tells how the wallet lists its cards also without a component', () => {
  const { result } = renderHook(() => useCardViewModePersistence(), { wrapper: surroundings({ database }) });
  const before = getCurrentViewMode();
  act(() => result.current[1]('small'));
  expect([before, getCurrentViewMode()]).toEqual(['big', 'small']);
});

it('has a category for pinned cards while there are any', () => {
  givenMaster(database);
  const { result } = renderHook(useTopCategory, { wrapper: surroundings({ database }) });
  const seen = [result.current];
  act(() => void givenCard(database, { id: 'a', tags: { user: ['top:100'] } }));
  seen.push(result.current);
  act(() => database.write(() => database.delete(database.objects('Card'))));
  expect([...seen, result.current]).toEqual([null, { id: 'top', category: 'top', displayName: 'Top' }, null]);
});
