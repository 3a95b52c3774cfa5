import { act, renderHook } from '@testing-library/react-native';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { useAdditions } from './useAdditions';

const shown = () => OverlayManager.getItems().flatMap((item) => (item.kind === 'quantity' ? item.props.quantity : []));

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  OverlayManager.clear();
  jest.useRealTimers();
});

it('says once how many things have come into the bag together', () => {
  const { result } = renderHook(useAdditions);
  const add = (news: object) => act(() => result.current(news));
  add({ quantity: 2 });
  add({ quantity: 5, toast: false });
  act(() => jest.advanceTimersByTime(100));
  add({});
  expect(shown()).toEqual([]);
  act(() => jest.advanceTimersByTime(150));
  expect(shown()).toEqual([3]);
  add({ quantity: 1 });
  act(() => jest.advanceTimersByTime(150));
  expect(shown()).toEqual([1]);
});
