import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: '复制卡号',
  copyBarcode: '复制条形码',
  cardNumberInvalid: '这似乎不是该品牌的卡号',
  barcode: '条形码',
  imageSelector: { yourPhoto: '您的照片', page: '第 {{number}} 张图片，共 {{total}} 张' },
  discardDialog: {
    titleManaged: '以后再完成？',
    messageManaged: '你在这里填写的内容不会保留。',
    buttonKeepEditing: '继续填写',
    buttonLater: '以后再说',
  },
  form: {
    welcomeGift: '迎新礼',
    welcomeGiftMessage: '今天加入，即可获得 %offer%',
    usingOrvikProfile: '已用你的 Orvik 资料填写',
  },
};
