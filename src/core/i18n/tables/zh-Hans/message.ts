import type { Texts } from '../en/table';

export const message: Texts<'message'> = {
  unread: '{{subject}}，未读',
  like: '赞',
  disliked: '已点踩',
  feed: '消息，最新的在前',
  askDelete: '要永久删除吗？',
  empty: '该品牌发给您的消息会显示在这里。',
  emptyReceipts: '您的收据会显示在这里。',
};
