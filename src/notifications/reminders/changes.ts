import type { NotificationRecord } from '../incoming/notificationRecord';
import { isReminderId } from './ids';
import type { Reminder } from './reminder';

/** Phones round times, and a plan that was made a moment later may differ by as much. */
const SAME_TIME_MS = 300_000;

type Scheduled = Pick<NotificationRecord, 'id' | 'title' | 'body' | 'timestamp'>;

function isAsPlanned({ title, body, timestamp }: Scheduled, planned: Reminder): boolean {
  const isInTime = !timestamp || Math.abs(timestamp - planned.fireAt.getTime()) <= SAME_TIME_MS;
  return isInTime && title === planned.title && body === planned.body;
}

/** What it takes to bring the phone in line with the plan; one that is scheduled again takes the earlier one's place. */
export function findChanges(
  scheduled: readonly Scheduled[],
  plan: readonly Reminder[],
  now: Date,
): { readonly cancel: readonly string[]; readonly schedule: readonly Reminder[] } {
  const held = new Map(scheduled.filter(({ id }) => isReminderId(id)).map((known) => [known.id, known]));
  const wanted = new Set(plan.map(({ id }) => id));
  return {
    cancel: [...held.keys()].filter((id) => !wanted.has(id)),
    schedule: plan.filter((reminder) => {
      const known = held.get(reminder.id);
      return reminder.fireAt > now && !(known && isAsPlanned(known, reminder));
    }),
  };
}
