import type { Texts } from '../en/table';

export const bag: Texts<'bag'> = {
  gift: { packaging: '禮品包裝', message: '禮品留言' },
  title: '購物袋',
  itemAdmits_one: '限 {{count}} 人',
  itemAdmits_other: '限 {{count}} 人',
  insufficientStock: '庫存不足',
};
