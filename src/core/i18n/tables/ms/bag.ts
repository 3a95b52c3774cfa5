import type { Texts } from '../en/table';

export const bag: Texts<'bag'> = {
  gift: { packaging: 'Balutan hadiah', message: 'Mesej hadiah' },
  title: 'Beg beli-belah',
  itemAdmits_one: 'Untuk {{count}} orang',
  itemAdmits_other: 'Untuk {{count}} orang',
  insufficientStock: 'Stok tidak mencukupi',
};
