import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: '카드 보기',
  wallet: '지갑',
  empty: {
    noCards: { title: '아직 카드가 없어요', message: '카드가 생기면 여기에 표시돼요.' },
    noResults: { title: '카드를 찾을 수 없음', message: '‘{{term}}’와(과) 일치하는 카드가 없습니다.' },
  },
  add: '카드 추가',
  custom: '직접 만든 카드',
  one: '카드',
  'new': '새 카드',
  categories: { other: '기타', all: '전체' },
  name: '카드 이름',
  number: '카드 번호',
  refusals: {
    limitReached: '이 카드는 더 이상 추가할 수 없습니다.',
    excluded: '이미 가지고 있는 카드와 함께 사용할 수 없습니다.',
    nothingToRenew: '지금 갱신할 수 있는 카드가 없습니다.',
    nothingToUpgrade: '이 카드로 업그레이드할 수 있는 카드가 없습니다.',
  },
  ended: { gone: '사용할 수 없는 카드', recalled: '카드가 취소되었습니다', inconsistent: '문제가 발생했습니다' },
  sentBy: '{{brand}}에서 카드를 보냈습니다',
  unknownBrand: '알 수 없음',
  expired: '만료됨',
  list: {
    count: '카드 {{count}}장',
    unread: '새 소식 {{count}}개',
    cardItemHint: '카드를 엽니다',
    searchPlaceholder: '내 카드 검색',
    scan: '코드 스캔',
    showSmall: '카드 작게 보기',
    showBig: '카드 크게 보기',
    loading: '카드를 불러오는 중',
  },
  actions: { pinToTop: '맨 위에 고정', repinToTop: '맨 위로 이동', unpinFromTop: '고정 해제' },
  join: '가입일',
  expire: '만료일',
  code: '카드 코드',
  steps: {
    payment: { title: '카드 활성화', message: '결제하면 바로 카드를 사용할 수 있습니다.', activateNow: '지금 활성화' },
  },
};
