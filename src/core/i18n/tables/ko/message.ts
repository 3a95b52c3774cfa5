import type { Texts } from '../en/table';

export const message: Texts<'message'> = {
  unread: '{{subject}}, 읽지 않음',
  like: '좋아요',
  disliked: '싫어요',
  feed: '메시지, 최신순',
  askDelete: '완전히 삭제할까요?',
  empty: '이 브랜드가 보내는 메시지가 여기에 표시돼요.',
  emptyReceipts: '영수증이 여기에 표시돼요.',
};
