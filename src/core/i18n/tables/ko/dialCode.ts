import type { Texts } from '../en/table';

export const dialCode: Texts<'dialCode'> = {
  select: '국가 또는 지역',
  searchHint: '검색',
  noData: '선택할 수 있는 국가가 없어요',
};
