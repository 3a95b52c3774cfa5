import type { Texts } from '../en/table';

export const search: Texts<'search'> = {
  placeholder: 'Cari',
  byPicture: 'Cari dengan gambar',
};
