export const invoice = {
  reminderMessage: 'Would you like your details on the receipt?',
  reminderSkip: 'Continue without',
};
