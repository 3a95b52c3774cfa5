export const message = {
  unread: '{{subject}}, unread',
  like: 'Like',
  disliked: 'Disliked',
  feed: 'Messages, newest first',
  empty: 'What this brand writes to you will be here.',
  emptyReceipts: 'Your receipts will be here.',
};
