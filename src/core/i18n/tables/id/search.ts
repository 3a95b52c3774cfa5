import type { Texts } from '../en/table';

export const search: Texts<'search'> = {
  placeholder: 'Cari',
  noResults: 'Belum ada pilihan',
  close: 'Tutup pencarian',
  byPhoto: 'Cari dengan foto',
};
