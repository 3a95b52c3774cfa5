import type { Texts } from '../en/table';

export const bag: Texts<'bag'> = {
  gift: { packaging: '선물 포장', message: '선물 메시지' },
  title: '쇼핑백',
  itemAdmits_one: '{{count}}명 입장',
  itemAdmits_other: '{{count}}명 입장',
  insufficientStock: '재고가 부족해요',
};
