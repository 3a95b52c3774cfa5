import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '둘러보기',
  emptyTitle: '아직 소식이 없어요',
  emptyText: '아래로 당기거나 새로고침을 눌러 새 소식을 확인하세요',
  topics_one: '둘러볼 주제 {{count}}개',
  topics_other: '둘러볼 주제 {{count}}개',
  topic: {
    forYou: '추천',
    newThisWeek: '이번 주 새 소식',
    nearYou: '내 주변',
    yourBrands: '내 브랜드',
    endingSoon: '곧 종료',
    trending: '인기',
  },
};
