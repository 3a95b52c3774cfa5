import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: 'Check-in dulu, ya',
    message: 'Pindai kode QR untuk check-in terlebih dahulu.',
  },
  cardFound: {
    title: 'Kartu Ditemukan',
    message: 'Kartu Anda sudah kembali ke dompet.',
  },
  cardHeld: {
    title: 'Kartu Sudah Ada',
    message: 'Kartu ini sudah ada di dompet Anda.',
  },
  cardRefused: 'Kartu Tidak Bisa Ditambahkan',
  notYet: {
    title: 'Belum tersedia',
    message: 'Orvik belum bisa melakukan ini. Fitur ini hadir lewat pembaruan.',
  },
};
