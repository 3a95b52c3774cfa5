import type { Texts } from '../en/table';

export const address: Texts<'address'> = {
  floor: 'Lantai',
  suggestions: '{{count}} saran',
  searchFailed: 'Saran belum bisa dimuat. Anda tetap bisa mengetik alamatnya.',
  detailsFailed: 'Detail alamat tidak dapat dimuat. Pilih saran lain atau ketik alamatnya sendiri.',
};
