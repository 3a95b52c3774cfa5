import type { Texts } from '../en/table';

export const search: Texts<'search'> = {
  placeholder: '搜尋',
  noResults: '暫時沒有可選項目',
  close: '關閉搜尋',
  byPhoto: '用相片搜尋',
};
