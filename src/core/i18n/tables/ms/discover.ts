import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: 'Terokai',
  empty: 'Belum ada apa-apa di sini',
  cardsAvailable: '{{total}} kad tersedia',
};
