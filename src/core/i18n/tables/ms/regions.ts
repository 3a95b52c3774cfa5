import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: 'Tambah negara',
  preferred: 'Berdekatan',
  other: 'Semua yang lain',
  description: 'Terokai memaparkan berita jenama dari negara-negara ini.',
  current: 'Lokasi anda',
  maxRegions: 'Maksimum {{count}} negara. Buang satu untuk menambah yang lain.',
  searchHint: 'Cari negara',
};
