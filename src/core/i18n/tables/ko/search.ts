import type { Texts } from '../en/table';

export const search: Texts<'search'> = {
  placeholder: '검색',
  noResults: '아직 선택할 항목이 없어요',
  close: '검색 닫기',
  byPhoto: '사진으로 검색',
};
