import { isAhead, isOn, isOver } from './period';

const now = Date.parse('2026-05-01T12:00:00Z');

it.each([
  { endTime: new Date(now), over: false },
  { endTime: now - 1, over: true },
  { endTime: '2026-05-01T11:59:59Z', over: true },
  { endTime: null, over: false },
  { endTime: 'soon', over: false },
])('calls what ends at $endTime over: $over', ({ endTime, over }) => {
  expect([isOver(endTime, now), isOn({ endTime }, now)]).toEqual([over, !over]);
});

it('counts something from its first moment on', () => {
  expect([now, now + 1, undefined].map((startTime) => isAhead(startTime, now))).toEqual([false, true, false]);
});
