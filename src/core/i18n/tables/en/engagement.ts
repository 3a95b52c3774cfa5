export const engagement = {
  zarbo: { sharedCard: '{{name}} shared a card with you' },
  dialogs: { joinAndGet: 'Join and get' },
};
