import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: 'Lihat kartu',
  wallet: 'Dompet',
  empty: {
    noCards: {
      title: 'Belum ada kartu',
      message: 'Kartu Anda akan muncul di sini begitu Anda memilikinya.',
    },
  },
  add: 'Tambah kartu',
  custom: 'Kartu buatan sendiri',
  one: 'Kartu',
  new: 'Kartu baru',
  categories: {
    other: 'Lainnya',
  },
  name: 'Nama kartu',
  number: 'Nomor kartu',
};
