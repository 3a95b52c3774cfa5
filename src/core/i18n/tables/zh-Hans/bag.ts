import type { Texts } from '../en/table';

export const bag: Texts<'bag'> = {
  gift: { packaging: '礼品包装', message: '礼品留言' },
  title: '购物袋',
  itemAdmits_one: '限 {{count}} 人',
  itemAdmits_other: '限 {{count}} 人',
  insufficientStock: '库存不足',
};
