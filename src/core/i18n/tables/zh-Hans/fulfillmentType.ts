import type { Texts } from '../en/table';

export const fulfillmentType: Texts<'fulfillmentType'> = {
  pickup: '自取',
  deliver: '配送',
  store: '店内',
  dineIn: '堂食',
  vending: '售货机',
  digital: '线上',
  other: '其他',
};
