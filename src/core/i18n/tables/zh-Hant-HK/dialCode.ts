import type { Texts } from '../en/table';

export const dialCode: Texts<'dialCode'> = {
  select: '國家或地區',
  searchHint: '搜尋',
  noData: '沒有可選的國家或地區',
};
