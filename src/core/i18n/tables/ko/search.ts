import type { Texts } from '../en/table';

export const search: Texts<'search'> = {
  placeholder: '검색',
  byPicture: '사진으로 검색',
};
