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
  refusals: {
    limitReached: '이 카드는 더 이상 추가할 수 없습니다.',
    excluded: '이미 가지고 있는 카드와 함께 사용할 수 없습니다.',
    nothingToRenew: '지금 갱신할 수 있는 카드가 없습니다.',
    nothingToUpgrade: '이 카드로 업그레이드할 수 있는 카드가 없습니다.',
  },
  ended: {
    gone: '사용할 수 없는 카드',
    recalled: '카드가 취소되었습니다',
    inconsistent: '문제가 발생했습니다',
  },
  sentBy: '{{brand}}에서 카드를 보냈습니다',
};
