import type { Texts } from '../en/table';

export const machine: Texts<'machine'> = {
  actions: { topUpNow: '지금 충전' },
  auth: {
    grabAndGo: '꺼내서 바로 가세요',
    onlyPayForWhatYouTake: '꺼낸 만큼만 결제돼요',
    authorizeNowPayLater: '지금은 승인만 하고, 문이 닫히면 결제돼요',
    held: '문이 닫힐 때까지 최대 {{amount}} 한도로 임시 승인돼요.',
    addPaymentMethod: '카드를 추가하면 문이 열려요',
    opening: '문을 여는 중이에요',
    slow: '평소보다 오래 걸리고 있어요. 지금 나가면 문은 열리지 않고 요금도 청구되지 않아요.',
  },
  success: {
    doorUnlocked: '문이 열렸어요',
    takeWhatYouNeed: '필요한 것을 꺼내 주세요. 꺼낸 만큼만 결제돼요.',
  },
  error: {
    topUpRequired: '문을 열려면 충전해 주세요',
    machineInUse: '다른 분이 사용 중이에요',
    machineUnavailable: '지금은 이 기기를 쓸 수 없어요',
    networkError: '연결되어 있지 않아요',
    serviceError: '기기에 연결할 수 없어요',
    authorizationFailed: '문이 열리지 않았어요',
    addAmountToContinue: '계속하려면 {{amount}} 더 충전해 주세요.',
    checkConnection: '연결을 확인하고 다시 시도해 주세요.',
  },
  network: { restored: '다시 연결됐어요', readyToContinue: '이제 문을 열 수 있어요.' },
};
