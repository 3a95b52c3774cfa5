import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: '複製卡號',
  copyBarcode: '複製條碼',
  cardNumberInvalid: '這看起來不像該品牌的卡號',
  barcode: '條碼',
  imageSelector: { yourPhoto: '您的照片', page: '第 {{number}} 張圖片，共 {{total}} 張' },
};
