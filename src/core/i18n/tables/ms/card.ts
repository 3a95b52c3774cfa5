import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: 'Lihat kad',
  wallet: 'Dompet',
  empty: {
    noCards: {
      title: 'Belum ada kad',
      message: 'Kad anda akan muncul di sini sebaik sahaja anda memilikinya.',
    },
  },
  add: 'Tambah kad',
  custom: 'Kad buatan sendiri',
  one: 'Kad',
  new: 'Kad baharu',
  categories: {
    other: 'Lain-lain',
  },
  name: 'Nama kad',
  number: 'Nombor kad',
};
