export const sharing = {
  remind: 'Remind',
  shareMore: 'Share with more people',
  waitingForAcceptance: 'Waiting to be accepted',
  recall: 'Take back',
  recallTitle: 'Take it back?',
  recallCardMessage: '{{name}} can no longer accept this card then.',
  recallFailed: "The card couldn't be taken back. Please try again later.",
  title: 'Share',
  messages: { transfer: { item: 'Hi {{recipientName}}, your {{name}} is waiting for you in Orvik: {{url}}' } },
  fallbackRecipient: 'Someone',
  callPrompt: 'Call {{name}}',
  notYet: "Giving things away isn't possible yet.",
};
