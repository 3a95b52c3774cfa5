import type { Texts } from '../en/table';

export const fulfillmentType: Texts<'fulfillmentType'> = {
  pickup: 'Ambil sendiri',
  deliver: 'Penghantaran',
  store: 'Di kedai',
  dineIn: 'Di meja',
  vending: 'Dari mesin',
  digital: 'Dalam talian',
  other: 'Lain-lain',
};
