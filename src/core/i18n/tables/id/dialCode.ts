import type { Texts } from '../en/table';

export const dialCode: Texts<'dialCode'> = {
  select: 'Negara atau wilayah',
  searchHint: 'Cari',
  noData: 'Tidak ada negara untuk dipilih',
};
