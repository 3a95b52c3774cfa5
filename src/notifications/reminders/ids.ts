/**
 * The phone knows a reminder by its id alone, also after a restart or an update of the app: the same reminder gets the
 * same id every time it is planned, and ids that are in use can't change their form.
 */
import { widgetReminderId } from '@/actions/commands/interact/widgetReminders';

const join = (...parts: ReadonlyArray<string | number>): string => parts.join('::');

export const reminderIds = {
  cardExpiry: (cardId: string) => join('card-expiry', cardId),
  cardReg: (cardId: string, days: number) => join('card-reg', days, cardId),
  offerExpiry: (cardId: string, day: Date) => join('offer-expiry', cardId, day.toDateString()),
  offerStart: (cardId: string, day: Date) => join('offer-start', cardId, day.toDateString()),
  ticketStart: (cardId: string, masterId: string, day: Date) =>
    join('ticket-start', cardId, masterId, day.toDateString()),
  ticketCheckin: (cardId: string, masterId: string, day: Date) =>
    join('ticket-checkin', cardId, masterId, day.toDateString()),
  /** Some messages belong to no card. */
  messageUnread: (cardId: string, messageId: string) => join('message-unread', cardId, messageId),
  bagCheckout: (cardId: string, days: number) => join('bag-checkout', days, cardId),
  widgetReminder: widgetReminderId,
};

const PREFIXES = [
  'card-expiry',
  'card-reg',
  'offer-expiry',
  'offer-start',
  'ticket-start',
  'ticket-checkin',
  'message-unread',
  'bag-checkout',
  'widget-reminder',
];

/** These have a count of days before the card. */
const COUNTED = ['card-reg', 'bag-checkout'];

/** Empty for a reminder of a message that belongs to no card. */
export function parseCardIdFromReminderId(id: string): string | undefined {
  const [prefix = '', second, third] = id.split('::');
  return COUNTED.includes(prefix) ? third : second;
}

/** Other notifications are none of the reminders' business. */
export const isReminderId = (id: string): boolean => PREFIXES.some((prefix) => id.startsWith(`${prefix}::`));
