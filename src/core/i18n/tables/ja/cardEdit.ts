import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: 'カード番号をコピー',
  copyBarcode: 'バーコードをコピー',
  cardNumberInvalid: 'このブランドのカード番号ではないようです',
  barcode: 'バーコード',
};
