import type { Texts } from '../en/table';

export const search: Texts<'search'> = {
  placeholder: '搜索',
  noResults: '暂时没有可选项',
  close: '关闭搜索',
  byPhoto: '用照片搜索',
};
