import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: 'Salin nomor kartu',
  copyBarcode: 'Salin kode batang',
  cardNumberInvalid: 'Sepertinya ini bukan nomor kartu merek tersebut',
  barcode: 'Kode batang',
  imageSelector: { yourPhoto: 'Foto Anda', page: 'Gambar {{number}} dari {{total}}' },
  discardDialog: {
    titleManaged: 'Selesaikan nanti?',
    messageManaged: 'Isian di sini tidak akan disimpan.',
    buttonKeepEditing: 'Lanjut mengisi',
    buttonLater: 'Nanti',
  },
  form: {
    welcomeGift: 'Hadiah selamat datang',
    welcomeGiftMessage: 'Bergabung hari ini dan dapatkan %offer%',
    usingOrvikProfile: 'Diisi dari profil Orvik kamu',
  },
};
