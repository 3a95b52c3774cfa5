import type { Texts } from '../en/table';

export const payment: Texts<'payment'> = {
  management: { title: '付款方式' },
  payAmount: '支付 {{amount}}',
  successToast: '支付成功',
  errorTitle: '未能支付',
  refusals: {
    noMethods: '没有可用的支付方式',
    noPricing: '此卡暂无价格信息',
    noCurrency: '此卡的价格尚未设置好，请稍后再试。',
    twoCurrencies: '这些卡以不同货币出售，请分开购买。',
    noTarget: '找不到要续期或升级的卡，请稍后再试。',
    signedOut: '请登录以完成支付',
    notForSale: '目前无法购买此会员。',
  },
  paymentSuccessful: '支付成功',
  paymentFailed: '支付失败',
  processingOrder: '正在处理您的付款',
  stillProcessing: '仍在处理中。您可以关闭此页面，结果会通知您。',
  processingPayToLabel: '付款给',
  request: { merchantFallback: '商家' },
};
