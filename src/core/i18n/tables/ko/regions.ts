import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: '지역 추가',
  preferred: '가까운 지역',
  other: '그 밖의 모든 지역',
};
