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
  custom: '직접 만든 카드',
  one: '카드',
  new: '새 카드',
  categories: {
    other: '기타',
  },
  name: '카드 이름',
  number: '카드 번호',
};
