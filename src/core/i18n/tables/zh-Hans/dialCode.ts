import type { Texts } from '../en/table';

export const dialCode: Texts<'dialCode'> = {
  select: '国家或地区',
  searchHint: '搜索',
  noData: '没有可选的国家或地区',
};
