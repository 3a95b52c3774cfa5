import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: '카드 번호 복사',
  copyBarcode: '바코드 복사',
  cardNumberInvalid: '이 브랜드의 카드 번호가 아닌 것 같습니다',
  barcode: '바코드',
  imageSelector: { yourPhoto: '내 사진', page: '이미지 {{total}}개 중 {{number}}번째' },
  discardDialog: {
    titleManaged: '나중에 마칠까요?',
    messageManaged: '여기에 입력한 내용은 저장되지 않아요.',
    buttonKeepEditing: '계속 입력',
    buttonLater: '나중에',
  },
  form: {
    welcomeGift: '가입 선물',
    welcomeGiftMessage: '오늘 가입하면 %offer%',
    usingOrvikProfile: 'Orvik 프로필로 채웠어요',
  },
};
