import type { Texts } from '../en/table';

export const card: Texts<'card'> = {
  view: 'Lihat kad',
  wallet: 'Dompet',
  empty: {
    noCards: { title: 'Belum ada kad', message: 'Kad anda akan muncul di sini sebaik sahaja anda memilikinya.' },
    noResults: { title: 'Tiada kad ditemui', message: 'Tiada kad yang sepadan dengan “{{term}}”.' },
  },
  add: 'Tambah kad',
  custom: 'Kad buatan sendiri',
  one: 'Kad',
  'new': 'Kad baharu',
  categories: { other: 'Lain-lain', all: 'Semua' },
  name: 'Nama kad',
  number: 'Nombor kad',
  refusals: {
    limitReached: 'Anda sudah mencapai had untuk kad ini.',
    excluded: 'Kad ini tidak boleh dimiliki bersama kad yang anda sudah ada.',
    nothingToRenew: 'Tiada kad yang boleh diperbaharui sekarang.',
    nothingToUpgrade: 'Tiada kad anda yang boleh dinaik taraf kepada kad ini.',
  },
  ended: { gone: 'Kad tidak tersedia', recalled: 'Kad dibatalkan', inconsistent: 'Ada masalah berlaku' },
  sentBy: 'Anda ada kad daripada {{brand}}',
  unknownBrand: 'Tidak diketahui',
  expired: 'Tamat tempoh',
  list: {
    count: '{{count}} kad',
    unread: '{{count}} baharu',
    cardItemHint: 'Membuka kad',
    searchPlaceholder: 'Cari kad anda',
    scan: 'Imbas kod',
    showSmall: 'Tunjukkan kad kecil',
    showBig: 'Tunjukkan kad besar',
    loading: 'Memuatkan kad anda',
  },
  actions: { pinToTop: 'Semat di atas', repinToTop: 'Alih ke paling atas', unpinFromTop: 'Nyahsemat' },
  join: 'Sertai',
  expire: 'Tamat',
  code: 'Kod kad',
  steps: {
    payment: {
      title: 'Aktifkan kad anda',
      message: 'Kad anda sedia sebaik sahaja dibayar.',
      activateNow: 'Aktifkan sekarang',
    },
  },
};
