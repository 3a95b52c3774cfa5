import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '立即儲值' },
  auth: {
    grabAndGo: '即拿即走',
    onlyPayForWhatYouTake: '只為拿走的商品付款',
    authorizeNowPayLater: '現在授權，關門後付款',
    held: '關門前最多預授權 {{amount}}。',
    addPaymentMethod: '新增信用卡即可開門',
    opening: '正在開門',
    slow: '機器回應較慢。如果你離開，門不會打開，也不會收費。',
  },
  success: {
    doorUnlocked: '門已打開',
    takeWhatYouNeed: '請取出需要的商品，只會依你拿走的商品收費。',
  },
  error: {
    topUpRequired: '請先儲值再開門',
    machineInUse: '有人正在使用這台機器',
    machineUnavailable: '這台機器目前無法使用',
    networkError: '沒有網路連線',
    serviceError: '無法連線到機器',
    authorizationFailed: '門沒有打開',
    addAmountToContinue: '還需儲值 {{amount}} 才能繼續。',
    checkConnection: '請檢查網路連線後再試一次。',
  },
  network: { restored: '網路已恢復', readyToContinue: '你現在可以開門了。' },
};
