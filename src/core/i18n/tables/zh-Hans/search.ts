import type { Texts } from '../en/table';

export const search: Texts<'search'> = {
  placeholder: '搜索',
  byPicture: '用图片搜索',
};
