import type { Texts } from '../en/table';

export const bag: Texts<'bag'> = {
  gift: { packaging: 'Bungkus kado', message: 'Pesan kado' },
  title: 'Tas belanja',
  itemAdmits_one: 'Untuk {{count}} orang',
  itemAdmits_other: 'Untuk {{count}} orang',
  insufficientStock: 'Stok tidak mencukupi',
};
