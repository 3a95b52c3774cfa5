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
    buttonLater: 'Kemudian',
  },
  form: {
    welcomeGift: 'Hadiah selamat datang',
    welcomeGiftMessage: 'Sertai hari ini dan dapatkan %offer%',
    usingOrvikProfile: 'Diisi daripada profil Orvik anda',
  },
};
