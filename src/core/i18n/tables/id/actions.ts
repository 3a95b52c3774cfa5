import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: 'Check-in dulu, ya',
    message: 'Pindai kode QR untuk check-in terlebih dahulu.',
  },
  cardFound: {
    title: 'Kartu ditemukan',
    message: 'Kartu Anda sudah kembali ke dompet.',
  },
  cardHeld: {
    title: 'Kartu sudah ada',
    message: 'Kartu ini sudah ada di dompet Anda.',
  },
  cardRefused: 'Kartu tidak bisa ditambahkan',
  inYourName: {
    code: 'Izinkan kode ini bertindak atas nama Anda?',
    link: 'Izinkan tautan ini bertindak atas nama Anda?',
    page: 'Izinkan halaman ini bertindak atas nama Anda?',
    read: 'Data Anda di {{name}} akan dibaca. Setujui hanya jika Anda memercayai asalnya.',
    change: 'Sesuatu akan diubah di {{name}}. Setujui hanya jika Anda memercayai asalnya.',
    trust: 'Setujui hanya jika Anda memercayai asalnya.',
    prompt: 'Konfirmasi bahwa ini Anda',
  },
  notByCodes: {
    title: 'Kode dan tautan tidak bisa melakukan ini',
    message: 'Orvik hanya melakukannya kalau Anda sendiri yang memintanya.',
  },
  toBeScanned: {
    title: 'Pindai kode ini dengan Orvik',
    message: 'Kode ini hanya berfungsi saat Anda berada di depannya.',
  },
  notYet: {
    title: 'Belum tersedia',
    message: 'Orvik belum bisa melakukan ini. Fitur ini hadir lewat pembaruan.',
  },
  notFromOutside: {
    title: 'Tidak dapat dibuka',
    message: 'Kode, tautan, dan halaman merek tidak dapat membuka bagian Orvik ini.',
  },
  failures: {
    input: 'Periksa data yang Anda isi, lalu coba lagi',
    context: 'Informasi yang diperlukan tidak dapat dimuat. Silakan coba lagi.',
    rule: 'Tindakan ini belum bisa dilakukan saat ini',
    permission: 'Anda tidak memiliki izin untuk melakukan ini',
    network: 'Koneksi jaringan gagal. Periksa koneksi Anda, lalu coba lagi.',
    system: 'Terjadi kesalahan sistem. Coba lagi nanti.',
  },
};
