import type { Texts } from '../en/table';

export const search: Texts<'search'> = {
  placeholder: '検索',
  byPicture: '画像で検索',
};
