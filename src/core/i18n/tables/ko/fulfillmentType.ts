import type { Texts } from '../en/table';

export const fulfillmentType: Texts<'fulfillmentType'> = {
  pickup: '픽업',
  deliver: '배달',
  store: '매장',
  dineIn: '매장 식사',
  vending: '자판기',
  digital: '온라인',
  other: '기타',
};
