import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: 'Tambah negara',
  preferred: 'Terdekat',
  other: 'Semua lainnya',
  description: 'Jelajahi menampilkan kabar merek dari negara-negara ini.',
  current: 'Lokasi Anda',
  maxRegions: 'Maksimal {{count}} negara. Hapus salah satu untuk menambah yang lain.',
  searchHint: 'Cari negara',
};
