export const message = {
  unread: '{{subject}}, unread',
  like: 'Like',
  disliked: 'Disliked',
  feed: 'Messages, newest first',
  askDelete: 'Delete it for good?',
  empty: 'Messages from this brand will appear here.',
  emptyReceipts: 'Your receipts will appear here.',
};
