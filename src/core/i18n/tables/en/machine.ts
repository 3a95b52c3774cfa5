export const machine = {
  actions: { topUpNow: 'Top up now' },
  success: {
    doorUnlocked: 'The door is open',
    takeWhatYouNeed: 'Take what you need. You pay only for what you take.',
  },
};
