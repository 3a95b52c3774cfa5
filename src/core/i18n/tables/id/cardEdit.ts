import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: 'Salin nomor kartu',
  copyBarcode: 'Salin kode batang',
  cardNumberInvalid: 'Sepertinya ini bukan nomor kartu merek tersebut',
  barcode: 'Kode batang',
  imageSelector: { yourPhoto: 'Foto Anda', page: 'Gambar {{number}} dari {{total}}' },
};
