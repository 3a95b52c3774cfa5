import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: '探索',
  empty: '這裡還沒有內容',
};
