import { act, renderHook } from '@testing-library/react-native';
import { isEndingSoon, isUrgent } from '../lists/ending';
import { useMoment } from './useMoment';

const HOUR_MS = 3_600_000;

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('looks again at an offer each time that its end has come closer', () => {
  const endTime = new Date(Date.now() + 73 * HOUR_MS);
  const offers = [{ endTime, activeTime: null, startTime: null, checkin: undefined, when: null }];
  const { result } = renderHook(() => useMoment(offers as never));
  const look = () => [isEndingSoon({ endTime }, result.current), isUrgent({ endTime }, result.current)];
  const looks = [0, 1, 24].map((hours) => {
    act(() => jest.advanceTimersByTime(hours * HOUR_MS + 1));
    return look();
  });
  expect(looks).toEqual([
    [false, false],
    [true, false],
    [true, true],
  ]);
});
