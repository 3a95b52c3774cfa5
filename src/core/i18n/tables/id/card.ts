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
  refusals: {
    limitReached: 'Kartu ini sudah mencapai batas jumlahmu.',
    excluded: 'Kartu ini tidak bisa dimiliki bersama kartu yang sudah kamu punya.',
    nothingToRenew: 'Belum ada kartu yang bisa diperpanjang.',
    nothingToUpgrade: 'Tidak ada kartumu yang bisa ditingkatkan ke kartu ini.',
  },
  ended: {
    gone: 'Kartu tidak tersedia',
    recalled: 'Kartu dibatalkan',
    inconsistent: 'Terjadi kesalahan',
  },
  sentBy: 'Kamu mendapat kartu dari {{brand}}',
};
