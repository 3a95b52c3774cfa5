import type { Texts } from '../en/table';

export const search: Texts<'search'> = {
  placeholder: '検索',
  noResults: '選択できる項目がまだありません',
  close: '検索を閉じる',
  byPhoto: '写真で検索',
};
