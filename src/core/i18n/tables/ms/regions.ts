import type { Texts } from '../en/table';

export const regions: Texts<'regions'> = {
  add: 'Tambah wilayah',
  preferred: 'Berdekatan',
  other: 'Semua yang lain',
};
