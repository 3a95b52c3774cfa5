import type { Texts } from '../en/table';

export const fulfillmentType: Texts<'fulfillmentType'> = {
  pickup: 'Ambil sendiri',
  deliver: 'Pengiriman',
  store: 'Di toko',
  dineIn: 'Di meja',
  vending: 'Dari mesin',
  digital: 'Daring',
  other: 'Lainnya',
};
