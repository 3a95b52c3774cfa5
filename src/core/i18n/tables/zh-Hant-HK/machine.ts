import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '立即增值' },
  auth: {
    grabAndGo: '即取即走',
    onlyPayForWhatYouTake: '只為取走的貨品付款',
    authorizeNowPayLater: '現在授權，關門後付款',
    held: '關門前最多預授權 {{amount}}。',
    addPaymentMethod: '新增信用卡即可開門',
    opening: '正在開門',
    slow: '機器回應較慢。如果你離開，門不會打開，也不會收費。',
  },
  success: {
    doorUnlocked: '門已打開',
    takeWhatYouNeed: '請取出需要的貨品，只會按你取走的貨品收費。',
  },
  error: {
    topUpRequired: '請先增值再開門',
    machineInUse: '有人正在使用這部機器',
    machineUnavailable: '這部機器暫時無法使用',
    networkError: '沒有網絡連線',
    serviceError: '無法連接機器',
    authorizationFailed: '門沒有打開',
    addAmountToContinue: '還需增值 {{amount}} 才能繼續。',
    checkConnection: '請檢查網絡連線後再試。',
  },
  network: { restored: '網絡已恢復', readyToContinue: '你現在可以開門了。' },
};
