import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: 'Salin nombor kad',
  copyBarcode: 'Salin kod bar',
  cardNumberInvalid: 'Ini nampaknya bukan nombor kad jenama tersebut',
  barcode: 'Kod bar',
  imageSelector: { yourPhoto: 'Foto anda', page: 'Imej {{number}} daripada {{total}}' },
};
