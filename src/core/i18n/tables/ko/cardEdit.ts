import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: '카드 번호 복사',
  copyBarcode: '바코드 복사',
  cardNumberInvalid: '이 브랜드의 카드 번호가 아닌 것 같습니다',
  barcode: '바코드',
  imageSelector: { yourPhoto: '내 사진', page: '이미지 {{total}}개 중 {{number}}번째' },
};
