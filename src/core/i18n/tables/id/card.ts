import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: 'Lihat kartu',
  wallet: 'Dompet',
  empty: {
    noCards: { title: 'Belum ada kartu', message: 'Kartu Anda akan muncul di sini begitu Anda memilikinya.' },
    noResults: { title: 'Kartu tidak ditemukan', message: 'Tidak ada kartu yang cocok dengan “{{term}}”.' },
  },
  add: 'Tambah kartu',
  custom: 'Kartu buatan sendiri',
  one: 'Kartu',
  'new': 'Kartu baru',
  categories: { other: 'Lainnya', all: 'Semua' },
  name: 'Nama kartu',
  number: 'Nomor kartu',
  refusals: {
    limitReached: 'Kartu ini sudah mencapai batas jumlahmu.',
    excluded: 'Kartu ini tidak bisa dimiliki bersama kartu yang sudah kamu punya.',
    nothingToRenew: 'Belum ada kartu yang bisa diperpanjang.',
    nothingToUpgrade: 'Tidak ada kartumu yang bisa ditingkatkan ke kartu ini.',
  },
  ended: { gone: 'Kartu tidak tersedia', recalled: 'Kartu dibatalkan', inconsistent: 'Terjadi kesalahan' },
  sentBy: 'Kamu mendapat kartu dari {{brand}}',
  unknownBrand: 'Tidak diketahui',
  expired: 'Kedaluwarsa',
  list: {
    count: '{{count}} kartu',
    unread: '{{count}} baru',
    cardItemHint: 'Membuka kartu',
    searchPlaceholder: 'Cari kartu Anda',
    scan: 'Pindai kode',
    showSmall: 'Tampilkan kartu kecil',
    showBig: 'Tampilkan kartu besar',
    loading: 'Memuat kartu Anda',
  },
  actions: { pinToTop: 'Sematkan di atas', repinToTop: 'Pindahkan ke paling atas', unpinFromTop: 'Lepas sematan' },
  join: 'Bergabung',
  expire: 'Berlaku hingga',
  code: 'Kode kartu',
  steps: {
    payment: {
      title: 'Aktifkan kartu Anda',
      message: 'Kartu Anda siap segera setelah dibayar.',
      activateNow: 'Aktifkan sekarang',
    },
  },
};
