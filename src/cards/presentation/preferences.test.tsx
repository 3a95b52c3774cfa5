import { act, renderHook } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { surroundings } from '@/shared/ui/testing/draw';
import { getCurrentViewMode, useCardViewModePersistence } from './useCardViewModePersistence';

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
