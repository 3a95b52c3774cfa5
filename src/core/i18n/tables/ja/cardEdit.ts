import type { Texts } from '../en/table';

export const cardEdit: Texts<'cardEdit'> = {
  copyNumber: 'カード番号をコピー',
  copyBarcode: 'バーコードをコピー',
  cardNumberInvalid: 'このブランドのカード番号ではないようです',
  barcode: 'バーコード',
  imageSelector: { yourPhoto: 'あなたの写真', page: '画像 {{number}}/{{total}}' },
  discardDialog: {
    titleManaged: 'あとで続けますか？',
    messageManaged: 'ここで入力した内容は保存されません。',
    buttonKeepEditing: '入力を続ける',
    buttonLater: 'あとで',
  },
  form: {
    welcomeGift: '入会特典',
    welcomeGiftMessage: '今日入会すると %offer%',
    usingOrvikProfile: 'Orvikのプロフィールから入力済み',
  },
};
