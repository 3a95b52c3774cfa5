import { findChanges } from './changes';
import type { Reminder } from './reminder';

const MINUTE = 60_000;
const now = new Date('2026-03-03T10:05:00Z');
const soon = new Date('2026-03-10T10:00:00Z');
const planned: Reminder = {
  id: 'card-expiry::c1',
  kind: 'expiry',
  fireAt: soon,
  title: 'Umaroku',
  body: 'Ends',
  about: { model: 'Card', ids: ['c1'] },
  nav: {},
};
const held = (reminder: Reminder) => ({ ...reminder, timestamp: reminder.fireAt.getTime() });
const later = (minutes: number): number => soon.getTime() + minutes * MINUTE;

it.each([
  { why: 'is as planned', changed: {}, cancelled: false, scheduled: false },
  { why: 'is 4 minutes off', changed: { timestamp: later(-4) }, cancelled: false, scheduled: false },
  { why: 'is 6 minutes off', changed: { timestamp: later(6) }, cancelled: false, scheduled: true },
  { why: 'says something else', changed: { body: 'Endet' }, cancelled: false, scheduled: true },
  { why: 'is for something that is over', changed: { id: 'card-expiry::c2' }, cancelled: true, scheduled: true },
  { why: 'is no reminder', changed: { id: 'interact_notify::tea' }, cancelled: false, scheduled: true },
])('leaves, moves or cancels what the phone holds: it $why', ({ changed, cancelled, scheduled }) => {
  const { cancel, schedule } = findChanges([{ ...held(planned), ...changed }], [planned], now);
  expect([cancel.length > 0, schedule.length > 0]).toEqual([cancelled, scheduled]);
});

it('leaves one alone that the phone is about to show late', () => {
  const due = { ...planned, fireAt: new Date(now.getTime() - 5 * MINUTE) };
  expect(findChanges([held(due)], [due], now)).toEqual({ cancel: [], schedule: [] });
  expect(findChanges([], [due], now)).toEqual({ cancel: [], schedule: [] });
});
