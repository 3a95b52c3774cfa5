import type { Texts } from '../en/table';

export const dialCode: Texts<'dialCode'> = {
  select: '国または地域',
  searchHint: '検索',
  noData: '選択できる国や地域がありません',
};
