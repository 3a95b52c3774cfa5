import type { Texts } from '../en/table';

export const message: Texts<'message'> = {
  unread: '{{subject}}、未読',
  like: 'いいね',
  disliked: 'よくないね',
  feed: 'メッセージ、新しい順',
  askDelete: '完全に削除しますか？',
  empty: 'このブランドからのメッセージがここに表示されます。',
  emptyReceipts: 'レシートがここに表示されます。',
};
