import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: 'カード番号をコピー',
  copyBarcode: 'バーコードをコピー',
  cardNumberInvalid: 'このブランドのカード番号ではないようです',
  barcode: 'バーコード',
  imageSelector: { yourPhoto: 'あなたの写真', page: '画像 {{number}}/{{total}}' },
};
