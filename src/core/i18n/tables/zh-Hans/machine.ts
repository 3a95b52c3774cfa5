import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '立即充值' },
  auth: {
    grabAndGo: '即拿即走',
    onlyPayForWhatYouTake: '只为取走的商品付款',
    authorizeNowPayLater: '现在授权，关门后付款',
    held: '关门前最多预授权 {{amount}}。',
    addPaymentMethod: '添加银行卡即可开门',
    opening: '正在开门',
    slow: '机器响应较慢。如果您离开，门不会打开，也不会收费。',
  },
  success: {
    doorUnlocked: '门已打开',
    takeWhatYouNeed: '请取出所需商品，只按取走的商品收费。',
  },
  error: {
    topUpRequired: '请先充值再开门',
    machineInUse: '有人正在使用这台机器',
    machineUnavailable: '这台机器暂不可用',
    networkError: '没有网络连接',
    serviceError: '无法连接到机器',
    authorizationFailed: '门没有打开',
    addAmountToContinue: '还需充值 {{amount}} 才能继续。',
    checkConnection: '请检查网络连接后重试。',
  },
  network: { restored: '网络已恢复', readyToContinue: '您现在可以开门了。' },
};
