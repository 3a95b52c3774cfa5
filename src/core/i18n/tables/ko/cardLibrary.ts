import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody:
    '안녕하세요.\n\n일부 정보가 없어서 이 카드를 추가할 수 없어요.\n\n카드: {{cardId}}\n시간: {{timestamp}}',
  cta: {
    pricingUnavailable: '가격 정보 없음',
    joinNow: '가입',
    renewNow: '갱신',
    upgradeNow: '업그레이드',
    buyGiftCard: '기프트 카드 구매',
  },
  notEligibleTitle: '이용할 수 없어요',
  offerFailed: '이 카드로 할 수 있는 일을 확인하지 못했어요.',
  membership: {
    newMember: '신규 회원',
    perYearBreakdown: '({{price}}/년)',
    upgrades: '보유 중인 {{card}} 카드를 업그레이드해요.',
    upgradeEnds: '그 카드는 {{date}}까지 결제되어 있지만, 업그레이드하면 종료돼요.',
    tenure: {
      year: '/년',
      years: '/{{count}}년',
      annual: '연간',
      months: '/{{count}}개월',
      monthly: '월간',
      days: '/{{count}}일',
    },
  },
  alreadyHaveTitle: '이미 지갑에 있어요',
  alreadyHaveMessage: '이미 가지고 있는 카드예요. 확인하시겠어요?',
  unavailable: '지금은 이 카드를 열 수 없어요. 다시 시도해 주세요.',
  badgesNew: '신규',
  reason: { featured: '추천 브랜드', popular: '인기', recommended: '맞춤 추천', 'new': '신규' },
  search: { resultsCount: '카드 {{count}}장' },
  seeAll: '이 카테고리의 카드를 모두 표시해요',
  loading: '카드를 불러오는 중',
  empty: '가입할 수 있는 브랜드가 여기에 표시돼요.',
};
