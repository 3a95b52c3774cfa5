import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: '复制卡号',
  copyBarcode: '复制条形码',
  cardNumberInvalid: '这似乎不是该品牌的卡号',
  barcode: '条形码',
  imageSelector: { yourPhoto: '您的照片', page: '第 {{number}} 张图片，共 {{total}} 张' },
};
