import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: '카드 보기',
  wallet: '지갑',
  empty: {
    noCards: {
      title: '아직 카드가 없어요',
      message: '카드가 생기면 여기에 표시돼요.',
    },
  },
  add: '카드 추가',
};
