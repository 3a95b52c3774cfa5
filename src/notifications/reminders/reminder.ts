import type { NotificationRequest } from '../providers/provider';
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
  /** The records that it tells of, the most important one first. */
  readonly about: {
    readonly model: 'Card' | 'Offer' | 'Message' | 'WidgetData';
    readonly ids: readonly string[];
    readonly cardId?: string | null;
  };
  /** The address of a picture. */
  readonly image?: string;
  readonly kind: keyof typeof WEIGHTS;
  readonly fireAt: Date;
  readonly title: string;
  readonly body: string;
  /** Where a press leads. */
  readonly nav: NotificationNav;
}

/** One that the phone could hold. Most are not chosen, so nobody puts them into words before that. */
export type Candidate = Omit<Reminder, 'body'> & { readonly body: () => string };

/** Servers write an empty address where there is no picture. */
export const resolveNotifImagePath = (address: string | null | undefined): string | undefined => address || undefined;

/** What the phone holds for it. The payload in it says where a press leads. */
export function toNotification({ about, nav, image, id, title, body }: Reminder): NotificationRequest {
  const { model, ids, cardId } = about;
  const [first = ''] = ids;
  const facts = { id: first, ids: ids.join(','), cardId: cardId ?? '', model, type: 'reminder' };
  const data = { ...facts, data: JSON.stringify({ id: first, nav }), ...(image && { imageUrl: image }) };
  return { id, title, body, image, data };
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
