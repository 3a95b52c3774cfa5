import type { Texts } from '../en/table';

export const payment: Texts<'payment'> = {
  management: { title: '결제 수단' },
  payAmount: '{{amount}} 결제',
  successToast: '결제가 완료되었습니다',
  errorTitle: '결제하지 못했습니다',
  refusals: {
    noMethods: '사용할 수 있는 결제 수단이 없습니다',
    noPricing: '이 카드의 가격 정보가 없습니다',
    noCurrency: '이 카드의 가격이 아직 제대로 설정되지 않았습니다. 나중에 다시 시도해 주세요.',
    twoCurrencies: '이 카드들은 서로 다른 통화로 판매됩니다. 따로 구매해 주세요.',
    noTarget: '갱신하거나 업그레이드할 카드를 찾지 못했습니다. 나중에 다시 시도해 주세요.',
    signedOut: '결제를 완료하려면 로그인해 주세요',
    notForSale: '지금은 이 멤버십을 구매할 수 없습니다.',
  },
  paymentSuccessful: '결제가 완료되었습니다',
  paymentFailed: '결제하지 못했습니다',
  processingOrder: '결제를 처리하고 있어요',
  stillProcessing: '아직 처리 중이에요. 닫아도 결과를 알려 드릴게요.',
  processingPayToLabel: '받는 곳:',
  request: { merchantFallback: '매장' },
};
