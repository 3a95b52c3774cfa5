import { isWithinActiveWindow } from './activeWindow';

const NOON = '2026-06-08T12:00:00Z';

it.each([
  { why: 'without bounds', window: {}, active: true },
  { why: 'at its first moment', window: { startTime: new Date(NOON) }, active: true },
  { why: 'at its last moment', window: { endTime: NOON }, active: false },
  { why: 'before it begins', window: { startTime: '2026-06-08T12:00:01Z', endTime: null }, active: false },
  { why: 'with an end that is no date', window: { endTime: 'soon' }, active: true },
  { why: 'when it ends before it begins', window: { startTime: NOON, endTime: '2026-06-01' }, active: false },
])('is $active $why', ({ window, active }) => {
  expect(isWithinActiveWindow(window, Date.parse(NOON))).toBe(active);
});
