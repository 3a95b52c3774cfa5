import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: '複製卡號',
  copyBarcode: '複製條碼',
  cardNumberInvalid: '這看來不是該品牌的卡號',
  barcode: '條碼',
  imageSelector: { yourPhoto: '您的相片', page: '第 {{number}} 張圖片，共 {{total}} 張' },
  discardDialog: {
    titleManaged: '遲啲先完成？',
    messageManaged: '你喺呢度填嘅內容唔會保留。',
    buttonKeepEditing: '繼續填寫',
    buttonLater: '遲啲先',
  },
  form: {
    welcomeGift: '迎新禮',
    welcomeGiftMessage: '今日加入，即可獲得 %offer%',
    usingOrvikProfile: '已用你嘅 Orvik 資料填寫',
  },
};
