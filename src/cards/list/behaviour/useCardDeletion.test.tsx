import { act, renderHook } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { standIns } from '@/platform/standIns';
import { followDeletionRequests } from './deletionRequests';
import { useCardDeletion } from './useCardDeletion';

afterEach(() => standIns.reset());

it('deletes a card before its row has slid away when the person leaves the app', async () => {
  const stopFollowing = followDeletionRequests();
  const performDelete = jest.fn(async () => undefined);
  const onBeforeDelete = jest.fn(() => expect(performDelete).not.toHaveBeenCalled());
  const { result, unmount } = renderHook(() => useCardDeletion(onBeforeDelete));
  globalEventEmitter.emit(Events.CARD_DELETE_REQUESTED, { cardId: 'tea', performDelete });
  act(() => result.current.triggerDeletionAnimation());
  expect(performDelete).not.toHaveBeenCalled();
  await act(async () => standIns.sendToBackground());
  expect(performDelete).toHaveBeenCalledTimes(1);
  unmount();
  expect([performDelete, onBeforeDelete].map((told) => told.mock.calls.length)).toEqual([1, 1]);
  stopFollowing();
});
