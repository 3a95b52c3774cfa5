import type { NotificationNav } from '../pushPayload';

/** How much each kind matters when there are more than the phone is to hold. */
export const WEIGHTS = {
  ticketStart: 1,
  ticketCheckin: 0.9,
  expiry: 0.8,
  widget: 0.7,
  registration: 0.6,
  offerStart: 0.5,
  bagCheckout: 0.3,
  messageUnread: 0.2,
} as const;

/** One notification that the phone should show some day, going by what is known now. */
export interface Reminder {
  readonly id: string;
  readonly kind: keyof typeof WEIGHTS;
  readonly fireAt: Date;
  readonly title: string;
  readonly body: string;
  /** Where a press leads. */
  readonly nav: NotificationNav;
}

const HOUR = 3_600_000;
export const TEN_AM = 10 * HOUR;
export const FOUR_PM = 16 * HOUR;

/** A time of that clock, some days later or earlier. */
export const onDay = (anchor: Date, daysLater: number, timeOfDay = 0): Date =>
  new Date(anchor.getFullYear(), anchor.getMonth(), anchor.getDate() + daysLater, 0, 0, 0, timeOfDay);

/** Not all at once: each reminder has its own place in the hour that follows, the same in every plan. */
export function spread(base: Date, id: string): Date {
  let hash = 0;
  for (let at = 0; at < id.length; at++) hash = (hash * 31 + id.charCodeAt(at)) | 0;
  return new Date(base.getTime() + (Math.abs(hash) % HOUR));
}

/** Somebody's choice for one kind of thing; −1 days: they don't want to be reminded. */
export interface Preference {
  readonly days: number;
  readonly timeOfDay: number;
}
