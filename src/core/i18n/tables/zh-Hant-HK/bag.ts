import type { Texts } from '../en/table';

export const bag: Texts<'bag'> = {
  gift: { packaging: '禮物包裝', message: '禮物留言' },
  title: '購物袋',
  itemAdmits_one: '限 {{count}} 人',
  itemAdmits_other: '限 {{count}} 人',
  insufficientStock: '存貨不足',
};
