import type { Texts } from '../en/table';

export const search: Texts<'search'> = {
  placeholder: '검색',
};
