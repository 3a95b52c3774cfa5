import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: 'Salin nombor kad',
  copyBarcode: 'Salin kod bar',
  cardNumberInvalid: 'Ini nampaknya bukan nombor kad jenama tersebut',
  barcode: 'Kod bar',
  imageSelector: { yourPhoto: 'Foto anda', page: 'Imej {{number}} daripada {{total}}' },
  discardDialog: {
    titleManaged: 'Selesaikan kemudian?',
    messageManaged: 'Apa yang anda isi di sini tidak akan disimpan.',
    buttonKeepEditing: 'Terus mengisi',
    buttonLater: 'Nanti',
    titleUnmanaged: 'Buang perubahan?',
    messageUnmanaged: 'Apa yang anda isi di sini tidak akan disimpan.',
    buttonDiscard: 'Buang',
  },
  form: {
    welcomeGift: 'Hadiah selamat datang',
    welcomeGiftMessage: 'Hadiah jika menyertai hari ini: %offer%',
    usingOrvikProfile: 'Diisi daripada profil Orvik anda',
  },
  fallbackTitle: 'Sunting kad',
  addPhoto: 'Gunakan foto anda',
  buttonSaveAnyway: 'Simpan juga',
  errors: {
    cardIdRequired: 'Tiada kad dipilih.',
    cardNotFound: 'Kad ini tiada lagi dalam dompet anda.',
    masterNotFound: 'Jenama kad ini tidak dapat ditemui buat masa ini.',
    noFormDefinition: 'Tiada apa-apa untuk diisi bagi kad ini.',
  },
  deleteDialog: {
    message: 'Kad dan semua yang anda isi akan dibuang daripada dompet.',
    messageWithBalance: 'Masih ada {{amount}} pada kad ini. Baki itu akan hilang daripada dompet bersama kad.',
    tickets_one: '{{count}} tiket turut hilang.',
    tickets_other: '{{count}} tiket turut hilang.',
    vouchers_one: '{{count}} baucar turut hilang.',
    vouchers_other: '{{count}} baucar turut hilang.',
    confirm: 'Padam',
  },
  duplicateDialog: {
    title: 'Anda sudah mempunyai kad ini',
    message: '"{{cardName}}" mempunyai {{identifier}} yang sama. Kemas kini kad itu?',
    identifierBarcode: 'kod bar',
    identifierNumber: 'nombor',
    buttonMerge: 'Kemas kini kad itu',
    buttonAddAnyway: 'Tambah juga',
  },
  barcodeMissingWarning: {
    title: 'Tambah kod bar?',
    message: 'Kaunter membaca kod bar, bukan nombornya. Imbas daripada kad anda supaya sentiasa sedia.',
    buttonScan: 'Imbas',
  },
  noCardNumber: {
    title: 'Simpan tanpa nombor?',
    message: 'Tanpa nombor atau kod bar, tiada apa-apa untuk ditunjukkan di kaunter.',
  },
  updateNotice: {
    message_one: '{{count}} kad turut dikemas kini',
    message_other: '{{count}} kad turut dikemas kini',
    partialMessage: '{{success}} daripada {{total}} kad turut dikemas kini',
  },
};
