import { act, screen } from '@testing-library/react-native';
import { draw } from '@/shared/ui/testing/draw';
import { Countdown } from './Countdown';

const NOW = new Date('2026-03-10T12:00:00Z').getTime();
const SECOND = 1000;
const HOUR = 3600 * SECOND;

beforeEach(() => jest.useFakeTimers({ now: NOW }));
afterEach(() => jest.useRealTimers());

/** Without the gap after the days. */
const text = () =>
  screen
    .queryAllByText(/./)
    .map(({ props }) => props.children)
    .join('');

it.each([
  [new Date(NOW + 51 * HOUR + 245 * SECOND), '2d03:04:05'],
  [new Date(NOW + HOUR).toISOString(), '01:00:00'],
  [NOW + 245 * SECOND, '04:05'],
  [NOW - SECOND, ''],
  ['', ''],
])('counts down to %s', (targetDate, expected) => {
  draw(<Countdown targetDate={targetDate} />);
  expect(text()).toBe(expected);
});

it('tells once that it has ended, and whom it is to tell by then', () => {
  const [early, late] = [jest.fn(), jest.fn()];
  const target = NOW + 2 * SECOND;
  const { rerender } = draw(<Countdown targetDate={target} onFinish={early} />);
  rerender(<Countdown targetDate={target} onFinish={late} />);
  act(() => jest.advanceTimersByTime(5 * SECOND));
  expect([early.mock.calls.length, late.mock.calls.length, text()]).toEqual([0, 1, '']);
});
