import type { Texts } from '../en/table';

export const fulfillmentType: Texts<'fulfillmentType'> = {
  pickup: '受け取り',
  deliver: '配達',
  store: '店内',
  dineIn: '店内飲食',
  vending: '自動販売機',
  digital: 'オンライン',
  other: 'その他',
};
