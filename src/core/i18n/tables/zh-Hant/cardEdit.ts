import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: '複製卡號',
  copyBarcode: '複製條碼',
  cardNumberInvalid: '這看起來不像該品牌的卡號',
  barcode: '條碼',
  imageSelector: { yourPhoto: '您的照片', page: '第 {{number}} 張圖片，共 {{total}} 張' },
  discardDialog: {
    titleManaged: '稍後再完成？',
    messageManaged: '你在這裡填寫的內容不會保留。',
    buttonKeepEditing: '繼續填寫',
    buttonLater: '稍後再說',
  },
  form: {
    welcomeGift: '迎新禮',
    welcomeGiftMessage: '今天加入，即可獲得 %offer%',
    usingOrvikProfile: '已用你的 Orvik 資料填寫',
  },
};
