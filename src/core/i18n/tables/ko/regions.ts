import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '국가 및 지역 추가',
  preferred: '가까운 지역',
  other: '그 밖의 모든 지역',
  description: '둘러보기에서 이 국가 및 지역의 브랜드 소식을 볼 수 있어요.',
  current: '현재 있는 국가 및 지역',
  maxRegions: '국가 및 지역은 최대 {{count}}개까지 선택할 수 있어요. 추가하려면 하나를 삭제해 주세요.',
  searchHint: '국가 및 지역 검색',
};
