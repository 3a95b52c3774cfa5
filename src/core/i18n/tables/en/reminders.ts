export const reminders = {
  calendar: {
    added: 'Added to your calendar',
    minutes: 'You will be reminded {{time}} minutes before.',
  },
  today: 'today',
  inDays_one: 'in {{count}} day',
  inDays_other: 'in {{count}} days',
  card: {
    expiry: 'Your card expires {{when}}',
    registration_one: "You accepted a card {{count}} day ago but haven't registered",
    registration_other: "You accepted a card {{count}} days ago but haven't registered",
  },
  offer: {
    expiry_one: '{{count}} offer expiring {{when}}',
    expiry_other: '{{count}} offers expiring {{when}}',
    start_one: '{{count}} offer starting today',
    start_other: '{{count}} offers starting today',
  },
  ticket: { start: '{{title}} starts at {{time}}', checkin: '{{title}} check-in opens at {{time}}' },
  messageUnread: 'You have an unread message',
  /** The title of a notification that came without one. */
  untitled: 'Notification',
  bag: {
    checkout_one: 'You have {{count}} item in your bag',
    checkout_other: 'You have {{count}} items in your bag',
  },
  /** Kinds of notifications, as the phone's settings list them. */
  channels: {
    notify: { name: 'Notice', description: 'Standard notifications' },
    critical: { name: 'Critical', description: 'High-priority notifications that appear as heads-up banners' },
    silent: { name: 'Silent', description: 'Background and data-only notifications without sound' },
  },
};
