import { act, renderHook } from '@testing-library/react-native';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { cacheStorage } from '@/core/storage/stores';
import { deleteSyncCursors, syncCursorKey } from '@/data/database/syncCursors';
import { useCardListBootstrap } from './useCardListBootstrap';

afterEach(() => deleteSyncCursors());

const isLoading = (cards: number) => renderHook(() => useCardListBootstrap(cards)).result;

it('waits for the first cards until they have been asked for, and never for those that are there', () => {
  const empty = isLoading(0);
  expect([empty.current, isLoading(1).current]).toEqual([true, false]);
  act(() => emitSystemEvent(Events.SYNC_MODEL_COMPLETED, { models: ['Card'], success: false }));
  expect(empty.current).toBe(false);
});

it('does not wait in a wallet that is known to be empty', () => {
  cacheStorage.set(syncCursorKey('Card'), 1);
  expect(isLoading(0).current).toBe(false);
});
