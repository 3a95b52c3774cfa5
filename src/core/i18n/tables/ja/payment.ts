import type { Texts } from '../en/table';

export const payment: Texts<'payment'> = {
  management: { title: 'お支払い方法' },
  payAmount: '{{amount}}を支払う',
  successToast: '支払いが完了しました',
  errorTitle: '支払いできませんでした',
  refusals: {
    noMethods: '利用できる支払い方法がありません',
    noPricing: 'このカードの価格情報がありません',
    noCurrency: 'このカードの価格がまだ正しく設定されていません。後でもう一度お試しください。',
    twoCurrencies: 'これらのカードは通貨が異なります。別々にご購入ください。',
    noTarget: '更新またはアップグレードするカードが見つかりません。後でもう一度お試しください。',
    signedOut: '支払いを完了するにはサインインしてください',
    notForSale: 'このメンバーシップは現在購入できません。',
  },
  paymentSuccessful: '支払いが完了しました',
  paymentFailed: '支払いできませんでした',
  processingOrder: 'お支払いを処理しています',
  stillProcessing: 'まだ処理中です。閉じても結果をお知らせします。',
  processingPayToLabel: 'お支払い先：',
  request: { merchantFallback: '店舗' },
};
