import type { Texts } from '../en/table';

export const fulfillmentType: Texts<'fulfillmentType'> = {
  pickup: '自取',
  deliver: '送貨',
  store: '店內',
  dineIn: '堂食',
  vending: '售賣機',
  digital: '網上',
  other: '其他',
};
