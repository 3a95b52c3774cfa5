import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: 'Salin nomor kartu',
  copyBarcode: 'Salin kode batang',
  cardNumberInvalid: 'Sepertinya ini bukan nomor kartu merek tersebut',
  barcode: 'Kode batang',
  imageSelector: { yourPhoto: 'Foto Anda', page: 'Gambar {{number}} dari {{total}}' },
  discardDialog: {
    titleManaged: 'Selesaikan nanti?',
    messageManaged: 'Yang Anda isi di sini tidak akan disimpan.',
    buttonKeepEditing: 'Lanjut mengisi',
    buttonLater: 'Nanti',
    titleUnmanaged: 'Buang perubahan?',
    messageUnmanaged: 'Yang Anda isi di sini tidak akan disimpan.',
    buttonDiscard: 'Buang',
  },
  form: {
    welcomeGift: 'Hadiah selamat datang',
    welcomeGiftMessage: 'Hadiah jika bergabung hari ini: %offer%',
    usingOrvikProfile: 'Diisi dari profil Orvik Anda',
  },
  fallbackTitle: 'Edit kartu',
  addPhoto: 'Gunakan foto Anda',
  buttonSaveAnyway: 'Tetap simpan',
  errors: {
    cardIdRequired: 'Tidak ada kartu yang dipilih.',
    cardNotFound: 'Kartu ini sudah tidak ada di dompet Anda.',
    masterNotFound: 'Merek kartu ini tidak dapat ditemukan saat ini.',
    noFormDefinition: 'Tidak ada yang perlu diisi untuk kartu ini.',
  },
  deleteDialog: {
    message: 'Kartu beserta semua yang Anda isi akan dihapus dari dompet.',
    messageWithBalance: 'Masih ada {{amount}} di kartu ini. Saldo itu akan hilang dari dompet bersama kartunya.',
    tickets_one: '{{count}} tiket ikut hilang.',
    tickets_other: '{{count}} tiket ikut hilang.',
    vouchers_one: '{{count}} voucer ikut hilang.',
    vouchers_other: '{{count}} voucer ikut hilang.',
    confirm: 'Hapus',
  },
  duplicateDialog: {
    title: 'Anda sudah memiliki kartu ini',
    message: '"{{cardName}}" memiliki {{identifier}} yang sama. Perbarui kartu itu?',
    identifierBarcode: 'kode batang',
    identifierNumber: 'nomor',
    buttonMerge: 'Perbarui kartu itu',
    buttonAddAnyway: 'Tetap tambahkan',
  },
  barcodeMissingWarning: {
    title: 'Tambahkan kode batang?',
    message: 'Kasir membaca kode batang, bukan nomornya. Pindai dari kartu Anda agar selalu siap.',
    buttonScan: 'Pindai',
  },
  noCardNumber: {
    title: 'Simpan tanpa nomor?',
    message: 'Tanpa nomor atau kode batang, tidak ada yang bisa ditunjukkan di kasir.',
  },
  updateNotice: {
    message_one: '{{count}} kartu ikut diperbarui',
    message_other: '{{count}} kartu ikut diperbarui',
    partialMessage: '{{success}} dari {{total}} kartu ikut diperbarui',
  },
};
