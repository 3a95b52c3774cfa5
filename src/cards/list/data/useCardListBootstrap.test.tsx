import { act, renderHook } from '@testing-library/react-native';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { cacheStorage } from '@/core/storage/stores';
import { deleteSyncCursors, syncCursorKey } from '@/data/database/syncCursors';
import { useCardListBootstrap } from './useCardListBootstrap';

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  jest.useRealTimers();
  deleteSyncCursors();
});

const onSync = jest.fn();
const begin = (cards: number) => renderHook(() => useCardListBootstrap(cards, onSync)).result;
const endSync = (success: boolean) =>
  act(() => emitSystemEvent(Events.SYNC_MODEL_COMPLETED, { models: ['Card'], success }));

it('never takes a wallet whose cards could not be fetched for an empty one', () => {
  const wallet = begin(0);
  expect(wallet.current.arrival).toBe('awaited');
  endSync(false);
  expect(wallet.current.arrival).toBe('missed');
  endSync(true);
  expect(wallet.current.arrival).toBe('complete');
  endSync(true);
  expect(onSync).toHaveBeenCalledTimes(2);
});

it('ends the wait for a server that does not answer', () => {
  const wallet = begin(0);
  act(() => jest.advanceTimersByTime(10_000));
  expect(wallet.current.arrival).toBe('missed');
});

it('does not wait for cards that are there, nor in a wallet that is known to be empty', () => {
  expect(begin(1).current.arrival).toBe('complete');
  cacheStorage.set(syncCursorKey('Card'), 1);
  expect(begin(0).current.arrival).toBe('complete');
});
