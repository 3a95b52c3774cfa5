import type { Texts } from '../en/table';

export const address: Texts<'address'> = {
  floor: 'Aras',
  suggestions: '{{count}} cadangan',
  searchFailed: 'Cadangan tidak dapat dimuatkan sekarang. Anda boleh terus menaip alamat.',
  detailsFailed: 'Butiran alamat tidak dapat dimuatkan. Sila cuba cadangan lain atau taip alamat sendiri.',
};
