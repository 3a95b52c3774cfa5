import type { Texts } from '../en/table';

export const message: Texts<'message'> = {
  unread: '{{subject}}，未讀',
  like: '讚好',
  disliked: '不喜歡',
  feed: '訊息，最新的在前',
  askDelete: '要永久刪除嗎？',
  empty: '此品牌傳送給你的訊息會在這裏顯示。',
  emptyReceipts: '你的收據會在這裏顯示。',
};
