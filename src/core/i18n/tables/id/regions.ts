import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: 'Tambah wilayah',
  preferred: 'Terdekat',
  other: 'Semua lainnya',
  description: 'Jelajahi menampilkan kabar merek dari negara-negara ini.',
  current: 'Lokasi Anda',
  maxRegions: 'Maksimal {{count}}. Hapus salah satu untuk menambah yang lain.',
  searchHint: 'Cari negara',
};
