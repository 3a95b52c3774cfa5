import type { Texts } from '../en/table';

export const payment: Texts<'payment'> = {
  management: { title: '付款方式' },
  payAmount: '支付 {{amount}}',
  successToast: '付款成功',
  errorTitle: '未能付款',
  refusals: {
    noMethods: '沒有可用的付款方式',
    noPricing: '此卡暫無價格資料',
    noCurrency: '此卡的價格尚未設定好，請稍後再試。',
    twoCurrencies: '這些卡以不同貨幣出售，請分開購買。',
    noTarget: '找不到要續期或升級的卡，請稍後再試。',
    signedOut: '請登入以完成付款',
    notForSale: '目前無法購買此會籍。',
  },
  paymentSuccessful: '付款成功',
  paymentFailed: '付款失敗',
  processingOrder: '正在處理你的付款',
  stillProcessing: '仍在處理中。你可以關閉此頁面，結果會通知你。',
  processingPayToLabel: '付款給',
  request: { merchantFallback: '商戶' },
};
