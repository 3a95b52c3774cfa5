import type { Texts } from '../en/table';

export const discover: Texts<'discover'> = {
  title: 'Jelajahi',
  empty: 'Belum ada apa-apa di sini',
  cardsAvailable: '{{total}} kartu tersedia',
};
