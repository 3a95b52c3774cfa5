export const reminders = {
  calendar: {
    added: 'Added to your calendar',
    minutes: 'You will be reminded {{time}} minutes before.',
  },
};
