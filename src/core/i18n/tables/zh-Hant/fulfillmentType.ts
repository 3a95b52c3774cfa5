import type { Texts } from '../en/table';

export const fulfillmentType: Texts<'fulfillmentType'> = {
  pickup: '自取',
  deliver: '外送',
  store: '店內',
  dineIn: '內用',
  vending: '販賣機',
  digital: '線上',
  other: '其他',
};
