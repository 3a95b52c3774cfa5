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
    titleUnmanaged: '変更を破棄しますか？',
    messageUnmanaged: 'ここで入力した内容は保存されません。',
    buttonDiscard: '破棄',
  },
  form: {
    welcomeGift: '入会特典',
    welcomeGiftMessage: '今日入会すると %offer%',
    usingOrvikProfile: 'Orvikの情報で入力済み',
  },
  fallbackTitle: 'カードを編集',
  addPhoto: '自分の写真を使う',
  buttonSaveAnyway: 'このまま保存',
  errors: {
    cardIdRequired: 'カードが選ばれていません。',
    cardNotFound: 'このカードはウォレットにありません。',
    masterNotFound: 'このカードのブランドが見つかりません。',
    noFormDefinition: 'このカードには入力する項目がありません。',
  },
  deleteDialog: {
    message: 'カードと入力した内容がウォレットから削除されます。',
    messageWithBalance: 'このカードには残高が{{amount}}あります。カードと一緒にウォレットから削除されます。',
    tickets_one: 'チケット{{count}}枚も一緒に削除されます。',
    tickets_other: 'チケット{{count}}枚も一緒に削除されます。',
    vouchers_one: 'クーポン{{count}}枚も一緒に削除されます。',
    vouchers_other: 'クーポン{{count}}枚も一緒に削除されます。',
    confirm: '削除',
  },
  duplicateDialog: {
    title: 'このカードはすでにあります',
    message: '「{{cardName}}」と{{identifier}}が同じです。そのカードを更新しますか？',
    identifierBarcode: 'バーコード',
    identifierNumber: '番号',
    buttonMerge: 'そのカードを更新',
    buttonAddAnyway: 'このまま追加',
  },
  barcodeMissingWarning: {
    title: 'バーコードを追加しますか？',
    message: 'レジで読み取るのは番号ではなくバーコードです。カードからスキャンしておきましょう。',
    buttonScan: 'スキャン',
  },
  noCardNumber: {
    title: '番号なしで保存しますか？',
    message: '番号もバーコードもないと、レジで見せるものがありません。',
  },
  updateNotice: {
    message_one: '{{count}}枚のカードにも反映しました',
    message_other: '{{count}}枚のカードにも反映しました',
    partialMessage: '{{total}}枚のうち{{success}}枚のカードに反映しました',
  },
};
