import type { Texts } from '../en/table';

export const message: Texts<'message'> = {
  unread: '{{subject}}，未讀',
  like: '讚',
  disliked: '不喜歡',
  feed: '訊息，最新的在前',
  askDelete: '要永久刪除嗎？',
  empty: '這個品牌傳給你的訊息會顯示在這裡。',
  emptyReceipts: '你的收據會顯示在這裡。',
};
